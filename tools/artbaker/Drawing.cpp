/*
 * Turns one SVG text into pictures by reading it twice. GLib's markup parser first collects the
 * attributes of the root and the views and the ids of the top groups; librsvg then parses the same
 * text again and paints it through cairo. RenderDrawing settles the density and hands both results
 * to CutSheet, which paints the page once and cuts windows out of it, or to PeelLayers, which
 * paints every layer and view separately. Both end in TakePixels. Rectangles are in units, with y
 * downwards from the corner of the page, until they are multiplied by the density.
 */
#include "Drawing.h"

#include <cairo.h>
#include <librsvg/rsvg.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <fstream>
#include <iterator>
#include <map>
#include <memory>
#include <sstream>
#include <stdexcept>

namespace quillon::art {
namespace {

using Attributes = std::map<std::string, std::string>;

/// The attributes of the root and of the views, all that the baker itself reads in a drawing.
struct Outline {
  Attributes Root;
  std::vector<Attributes> Views;
  std::vector<std::string> Layers;  ///< the ids of the groups right below the root
};

// Lets unique_ptr release objects of C libraries. The function that frees them is part of the
// type, so nothing has to be stored beside the pointer.
template <class T, auto Free>
struct Freed {
  void operator()(T* object) const { Free(object); }
};
template <class T, auto Free>
using Owned = std::unique_ptr<T, Freed<T, Free>>;

// Takes over the error. The exception copies the message before the error is freed, and a null
// error gets a general text.
void ThrowError(GError* error) {
  Owned<GError, g_error_free> owned(error);
  throw std::runtime_error(owned ? owned->message : "cannot be read");
}

// GLib calls this at every opening tag, with names and values as parallel arrays that end in a
// null. As long as Root is empty, the attributes go there; later only those of views are kept, in
// the order of the document.
void NoteElement(GMarkupParseContext* context, const char* element, const char** names, const char** values,
                 void* outline, GError**) {
  auto& found = *static_cast<Outline*>(outline);
  bool isRoot = found.Root.empty();
  // The stack already contains the element that is just opening, so a child of the root sees a
  // depth of 2. GLib's length function only reads the list, but its parameter is not const.
  bool isBelowRoot = g_slist_length(const_cast<GSList*>(g_markup_parse_context_get_element_stack(context))) == 2;
  if (isBelowRoot && std::string_view(element) == "g") {
    for (int i = 0; names[i]; ++i)
      if (std::string_view(names[i]) == "id") found.Layers.emplace_back(values[i]);
  }
  if (!isRoot && std::string_view(element) != "view") return;
  Attributes& attributes = isRoot ? found.Root : found.Views.emplace_back();
  // The strings are copied, since GLib lends them only for the duration of the call.
  for (; *names; ++names, ++values) attributes[*names] = *values;
}

Outline ReadOutline(const std::string& text) {
  Outline outline;
  GMarkupParser parser{};
  parser.start_element = NoteElement;
  Owned<GMarkupParseContext, g_markup_parse_context_free> context(
      g_markup_parse_context_new(&parser, GMarkupParseFlags(0), &outline, nullptr));
  GError* error = nullptr;
  // Parsing alone accepts a text that breaks off in the middle; ending the parse is what reports
  // elements that were never closed.
  if (!g_markup_parse_context_parse(context.get(), text.data(), gssize(text.size()), &error) ||
      !g_markup_parse_context_end_parse(context.get(), &error))
    ThrowError(error);
  return outline;
}

/// Numbers between spaces or commas; throws when there are not as many as expected.
std::vector<float> Numbers(const Attributes& attributes, const std::string& name, std::size_t count) {
  auto found = attributes.find(name);
  if (found == attributes.end()) throw std::runtime_error("needs " + name);
  std::vector<float> numbers;
  const char* at = found->second.data();
  const char* end = at + found->second.size();
  while (at != end) {
    if (*at == ' ' || *at == ',') {
      ++at;
      continue;
    }
    // A failed number leaves the loop before `at` moves on, so that `at != end` below reports it.
    // "40 4x" reads 40 and 4, then fails at the x. The test for finite numbers is needed because
    // from_chars also accepts "inf" and "nan".
    auto [next, fault] = std::from_chars(at, end, numbers.emplace_back());
    if (fault != std::errc() || !std::isfinite(numbers.back())) break;
    at = next;
  }
  if (at != end || numbers.size() != count)
    throw std::runtime_error(name + "=\"" + found->second + "\" should be " + std::to_string(count) + " numbers");
  return numbers;
}

// The corner may be negative, only the size is limited. At the highest density of 4, a page of
// 4096 units makes 16384 pixels a side.
Rect ViewBox(const Attributes& attributes) {
  std::vector<float> box = Numbers(attributes, "viewBox", 4);
  if (box[2] < 1 || box[3] < 1 || box[2] > 4096 || box[3] > 4096)
    throw std::runtime_error("has a viewBox that is too small or too large");
  return {box[0], box[1], box[2], box[3]};
}

// A border on the view replaces the root's completely, and without either there is none. The
// numbers come in the order top, right, bottom, left: "10 20 30 40" becomes Left 40, Bottom 30,
// Right 20 and Top 10, and needs a picture at least 60 wide and 40 high.
SpriteBorder Border(const Attributes& view, const Attributes& root, Vec2 size) {
  const Attributes& source = view.contains("data-border") ? view : root;
  auto found = source.find("data-border");
  if (found == source.end()) return {};
  bool isSame = found->second.find_first_of(" ,") == std::string::npos;
  std::vector<float> strips = Numbers(source, "data-border", isSame ? 1 : 4);
  if (isSame) strips.resize(4, strips[0]);
  if (std::ranges::min(strips) < 0 || strips[0] + strips[2] > size.y || strips[1] + strips[3] > size.x)
    throw std::runtime_error("data-border=\"" + found->second + "\" does not fit into its picture");
  return {.Left = strips[3], .Bottom = strips[2], .Right = strips[1], .Top = strips[0]};
}

/// A drawing that can be painted, whole or some of its layers.
class Painter {
 public:
  // The text is needed only during construction, as the stream reads it in place and librsvg
  // parses it to the end here. The file itself is not opened for that; it is the base from which
  // relative references in the drawing are resolved.
  Painter(const std::string& text, const std::filesystem::path& file, Rect page) : page_(page) {
    GError* error = nullptr;
    Owned<GFile, g_object_unref> base(g_file_new_for_path(file.c_str()));
    Owned<GInputStream, g_object_unref> stream(
        g_memory_input_stream_new_from_data(text.data(), gssize(text.size()), nullptr));
    drawing_.reset(rsvg_handle_new_from_stream_sync(stream.get(), base.get(), RSVG_HANDLE_FLAGS_NONE, nullptr, &error));
    if (!drawing_) ThrowError(error);
  }

  /// What lies in a window, which is measured from the corner of the page. Without layers, all of the drawing.
  Bitmap Paint(Rect window, float density, const std::vector<std::string>& layers = {}) const {
    // Rounding up keeps the pixel that the window covers only in part at its right and bottom
    // edges.
    int width = int(std::ceil(window.width * density)), height = int(std::ceil(window.height * density));
    Bitmap pixels(width, height);
    // Cairo draws straight into the memory of the bitmap, so its rows must follow each other
    // without gaps. In this format alpha is the top byte of each pixel, which the `>> 24` tests
    // elsewhere rely on.
    Owned<cairo_surface_t, cairo_surface_destroy> surface(cairo_image_surface_create_for_data(
        reinterpret_cast<unsigned char*>(pixels.Row(0)), CAIRO_FORMAT_ARGB32, width, height, width * 4));
    Owned<cairo_t, cairo_destroy> canvas(cairo_create(surface.get()));
    // The whole page is placed so that the corner of the window falls on pixel 0, 0, and the
    // surface cuts off the rest. A window at x = 40 with a density of 1.5 moves the page 60 pixels
    // to the left.
    RsvgRectangle place{-window.x * density, -window.y * density, page_.width * density, page_.height * density};
    GError* error = nullptr;
    if (layers.empty() && !rsvg_handle_render_document(drawing_.get(), canvas.get(), &place, &error)) ThrowError(error);
    // Later layers cover earlier ones, so the list runs from back to front.
    for (const std::string& layer : layers)
      if (!rsvg_handle_render_layer(drawing_.get(), canvas.get(), ("#" + layer).c_str(), &place, &error))
        ThrowError(error);
    // Cairo may hold back drawing until it is flushed, and the pixels are read without it from
    // here on.
    cairo_surface_flush(surface.get());
    return pixels;
  }

  /// A window on whole pixels around a layer, so that the empty rest of the page costs nothing.
  Rect Around(const std::string& layer, float density) const {
    RsvgRectangle place{0, 0, page_.width * density, page_.height * density}, ink;
    GError* error = nullptr;
    if (!rsvg_handle_get_geometry_for_layer(drawing_.get(), ("#" + layer).c_str(), &place, &ink, nullptr, &error))
      ThrowError(error);
    // Rounds to whole pixels and keeps them on the page. With two spare pixels for soft edges, ink
    // from 10.4 to 30.4 gives 8 to 32. Left and top stop one pixel before the end and the size is
    // at least one pixel, so even a layer without ink gets a bitmap that can be painted.
    auto within = [](double at, double most) { return float(std::clamp(std::round(at), 0.0, std::floor(most))); };
    float left = within(ink.x - 2, place.width - 1), top = within(ink.y - 2, place.height - 1);
    float right = within(ink.x + ink.width + 2, place.width), bottom = within(ink.y + ink.height + 2, place.height);
    return {left / density, top / density, std::max(right - left, 1.f) / density,
            std::max(bottom - top, 1.f) / density};
  }

 private:
  // Only the width and height are used, as librsvg itself maps the viewBox onto the place it is
  // given.
  Rect page_;
  Owned<RsvgHandle, g_object_unref> drawing_;
};

// Looks at the outermost rows and columns within the area, which must not be empty.
bool TouchesEdge(const Bitmap& pixels, Area area) {
  auto isVisible = [&](int x, int y) { return pixels.Row(y)[x] >> 24 != 0; };
  for (int x = area.Left; x < area.Right; ++x)
    if (isVisible(x, area.Top) || isVisible(x, area.Bottom - 1)) return true;
  for (int y = area.Top; y < area.Bottom; ++y)
    if (isVisible(area.Left, y) || isVisible(area.Right - 1, y)) return true;
  return false;
}

Picture CutView(const Bitmap& pixels, const std::string& name, Rect window, SpriteBorder border, float density) {
  Picture picture{.Name = name, .Border = border, .PixelsPerUnit = density};
  // The window grows by ViewMargin on each side and is clipped to the bitmap. At a density of 1.5,
  // a window from 100 to 210 units takes the pixels from 78 to 387.
  Area area{std::max(0, int((window.x - ViewMargin) * density)), std::max(0, int((window.y - ViewMargin) * density)),
            std::min(pixels.Width(), int((window.x + window.width + ViewMargin) * density)),
            std::min(pixels.Height(), int((window.y + window.height + ViewMargin) * density))};
  if (area.Left >= area.Right || area.Top >= area.Bottom) throw std::runtime_error(name + " lies outside the drawing");
  // A visible pixel on the rim means that the picture reaches further than the margin, or that
  // something else reaches into it.
  if (TouchesEdge(pixels, area)) throw std::runtime_error(name + " is cut, or its neighbour stands too close");
  // The window goes along without its margin, so shadows keep their pixels but do not enlarge the
  // picture.
  TakePixels(picture, pixels, area, window);
  return picture;
}

/// The rectangle of a view, from the corner of the page.
Rect WindowOf(const Attributes& view, Rect page) {
  if (!view.contains("id")) throw std::runtime_error("has a view without an id");
  Rect window = ViewBox(view);
  // Views are written in the coordinates of the drawing, whose page need not start at 0: on a page
  // that starts at -20, a view at 40 lies 60 units from the corner.
  return {window.x - page.x, window.y - page.y, window.width, window.height};
}

// One painting serves all views, which is why they must keep their distance from each other.
// Without views the page itself is the picture, and its edges are not checked.
std::vector<Picture> CutSheet(const Painter& painter, const Outline& outline, const std::string& name, float density) {
  Rect page = ViewBox(outline.Root), all{0, 0, page.width, page.height};
  Bitmap pixels = painter.Paint(all, density);
  std::vector<Picture> pictures;
  if (outline.Views.empty()) {
    Picture& whole = pictures.emplace_back(
        Picture{.Name = name, .Border = Border(outline.Root, outline.Root, page.Size()), .PixelsPerUnit = density});
    TakePixels(whole, pixels, {0, 0, pixels.Width(), pixels.Height()}, all);
  }
  for (const Attributes& view : outline.Views) {
    Rect window = WindowOf(view, page);
    pictures.push_back(
        CutView(pixels, name + "/" + view.at("id"), window, Border(view, outline.Root, window.Size()), density));
  }
  return pictures;
}

std::vector<Picture> PeelLayers(const Painter& painter, const Outline& outline, const std::string& name,
                                float density) {
  Rect page = ViewBox(outline.Root);
  std::vector<Picture> pictures;
  auto take = [&](const std::string& id, const Bitmap& pixels, Rect rectangle) {
    Picture& picture = pictures.emplace_back(Picture{.Name = name + "/" + id, .PixelsPerUnit = density});
    TakePixels(picture, pixels, {0, 0, pixels.Width(), pixels.Height()}, rectangle);
  };
  for (const std::string& layer : outline.Layers) {
    Rect window = painter.Around(layer, density);
    // The bitmap holds only the surroundings of the layer, so the corner of the page lies at a
    // negative place as seen from it. With a window at x = 30 the page starts at -30, and
    // TakePixels adds those 30 units back.
    take(layer, painter.Paint(window, density, {layer}), {-window.x, -window.y, page.width, page.height});
  }
  for (const Attributes& view : outline.Views) {
    Rect window = WindowOf(view, page);
    // Scales the window to the wanted width. For 110 units shown 55 wide the zoom is 0.5: at 1.5
    // pixels per unit it is painted with 0.75, which gives 83 pixels, while the picture still
    // counts 1.5 pixels to each of its 55 units.
    float zoom = Numbers(view, "data-width", 1)[0] / window.width;
    if (zoom < 0.05f || zoom > 4) throw std::runtime_error(view.at("id") + " has an odd width");
    // The ids are separated by white space. An empty list makes Paint draw the whole document.
    std::istringstream names(view.contains("data-shows") ? view.at("data-shows") : "");
    std::vector<std::string> layers{std::istream_iterator<std::string>(names), {}};
    take(view.at("id"), painter.Paint(window, density * zoom, layers),
         {0, 0, window.width * zoom, window.height * zoom});
  }
  return pictures;
}

}  // namespace

// Helpers throw without knowing the file; the handler around the whole body puts its name in
// front.
std::vector<Picture> RenderDrawing(const std::filesystem::path& file, const std::string& name) try {
  std::ifstream stream(file, std::ios::binary);
  if (!stream) throw std::runtime_error("cannot be opened");
  std::string text{std::istreambuf_iterator<char>(stream), {}};

  Outline outline = ReadOutline(text);
  Painter painter(text, file, ViewBox(outline.Root));
  float density = UsualPixelsPerUnit;
  if (outline.Root.contains("data-pixels-per-unit")) density = Numbers(outline.Root, "data-pixels-per-unit", 1)[0];
  if (density < 0.05f || density > 4) throw std::runtime_error("has an odd number of pixels per unit");
  // Both functions have the same parameters, so one call serves either. Only the presence of the
  // attribute counts, not its value.
  return (outline.Root.contains("data-layered") ? PeelLayers : CutSheet)(painter, outline, name, density);
} catch (const std::runtime_error& error) {
  throw std::runtime_error(file.string() + ": " + error.what());
}

}  // namespace quillon::art
