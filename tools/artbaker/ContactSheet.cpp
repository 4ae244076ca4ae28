/*
 * Paints all pictures onto one PNG, in rows of equal cells with their names below, to be looked
 * over at a glance. `WriteContactSheet` moves the origin to each cell in turn, and `DrawCell`
 * draws as if its cell were the only one.
 */
#include "ContactSheet.h"

#include <cairo.h>

#include <algorithm>
#include <stdexcept>

namespace quillon::art {
namespace {

constexpr double Cell = 180;
constexpr int Columns = 12;

/// One picture in the middle of its cell, made smaller when it is too large, its name below.
void DrawCell(cairo_t* canvas, const Picture& picture) {
  double room = Cell - 30;
  int width = picture.Pixels.Width(), height = picture.Pixels.Height();
  // Never enlarges: with a room of 150, a picture of 300 by 100 is halved, while one of 40 by 40
  // stays as it is.
  double scale = std::min({1.0, room / width, room / height});
  // Cairo asks for writable memory, but the surface serves only as a source here.
  auto data = reinterpret_cast<unsigned char*>(const_cast<std::uint32_t*>(picture.Pixels.Row(0)));
  cairo_surface_t* pixels = cairo_image_surface_create_for_data(data, CAIRO_FORMAT_ARGB32, width, height, width * 4);
  cairo_save(canvas);
  cairo_translate(canvas, (Cell - width * scale) / 2, 8 + (room - height * scale) / 2);
  cairo_scale(canvas, scale, scale);
  cairo_set_source_surface(canvas, pixels, 0, 0);
  cairo_paint(canvas);
  cairo_restore(canvas);
  cairo_surface_destroy(pixels);

  cairo_text_extents_t size;
  cairo_text_extents(canvas, picture.Name.c_str(), &size);
  cairo_set_source_rgb(canvas, 1, 1, 1);
  cairo_move_to(canvas, (Cell - size.width) / 2, Cell - 8);
  cairo_show_text(canvas, picture.Name.c_str());
}

}  // namespace

void WriteContactSheet(std::span<const Picture> pictures, const std::filesystem::path& file) {
  // Rounds up, so 25 pictures get (25 + 11) / 12 = 3 rows.
  int rows = (int(pictures.size()) + Columns - 1) / Columns;
  cairo_surface_t* sheet = cairo_image_surface_create(CAIRO_FORMAT_RGB24, int(Cell) * Columns, int(Cell) * rows);
  cairo_t* canvas = cairo_create(sheet);
  cairo_set_source_rgb(canvas, 0.35, 0.55, 0.62);
  cairo_paint(canvas);
  cairo_set_font_size(canvas, 13);
  for (std::size_t i = 0; i < pictures.size(); ++i) {
    cairo_save(canvas);
    cairo_translate(canvas, double(i % Columns) * Cell, double(i / Columns) * Cell);
    DrawCell(canvas, pictures[i]);
    cairo_restore(canvas);
  }
  cairo_destroy(canvas);
  // The result is kept until the sheet is freed, so that the exception leaks nothing.
  bool isWritten = cairo_surface_write_to_png(sheet, file.c_str()) == CAIRO_STATUS_SUCCESS;
  cairo_surface_destroy(sheet);
  if (!isWritten) throw std::runtime_error(file.string() + " cannot be written");
}

}  // namespace quillon::art
