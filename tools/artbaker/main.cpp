// The art baker turns the drawings of a folder and the emoji it lists into the one file of pictures that the game maps
// into memory.

#include <algorithm>
#include <atomic>
#include <cstdio>
#include <stdexcept>
#include <string_view>
#include <vector>

#include "../ForAll.h"
#include "AtlasWriter.h"
#include "ContactSheet.h"
#include "Drawing.h"
#include "Emoji.h"
#include "LastBake.h"

namespace quillon::art {
namespace {

// An empty Atlas or Sheet is not written; Art is required.
struct Order {
  std::filesystem::path Art, Atlas, Sheet;
};

// The folder is walked in no particular order, which is why Bake sorts the pictures later. Only
// the exact ending ".svg" counts.
std::vector<std::filesystem::path> FindDrawings(const std::filesystem::path& art) {
  std::vector<std::filesystem::path> files;
  for (const auto& entry : std::filesystem::recursive_directory_iterator(art))
    if (entry.path().extension() == ".svg") files.push_back(entry.path());
  return files;
}

// An empty answer from the last atlas means changed, new or unreadable, and each of these leads to
// rendering. Freshly rendered pictures still have Source 0, so the stamp is set here for the next
// bake to find.
std::vector<Picture> RenderIfChanged(const std::filesystem::path& file, const std::string& name, const LastBake& last) {
  std::uint32_t stamp = StampOf(file);
  std::vector<Picture> pictures = last.PicturesOf(stamp);
  if (pictures.empty()) pictures = RenderDrawing(file, name);
  for (Picture& picture : pictures) picture.Source = stamp;
  return pictures;
}

/// Renders on all processors. Every faulty drawing is reported, not just the first.
std::vector<Picture> RenderAll(const std::vector<std::filesystem::path>& files, const std::filesystem::path& art,
                               const LastBake& last) {
  std::vector<std::vector<Picture>> results(files.size());
  std::atomic<bool> hasFailed = false;
  // Each task writes only to its own place in the results, so they need no lock. Exceptions are
  // caught inside the task, which lets the other drawings go on and report their own faults.
  ForAll(files.size(), [&](std::size_t i) {
    try {
      // The name is the path below the art folder without its ending: "art/face/fox.svg" becomes
      // "face/fox".
      results[i] =
          RenderIfChanged(files[i], files[i].lexically_relative(art).replace_extension().generic_string(), last);
    } catch (const std::exception& error) {
      std::fprintf(stderr, "%s\n", error.what());
      hasFailed = true;
    }
  });
  if (hasFailed) throw std::runtime_error("Some drawings are faulty, so no atlas was made.");

  std::vector<Picture> pictures;
  for (std::vector<Picture>& result : results) std::ranges::move(result, std::back_inserter(pictures));
  return pictures;
}

// Twins are found only as neighbours, so the pictures must be sorted by name before.
void CheckPictures(const std::vector<Picture>& pictures) {
  for (const Picture& picture : pictures)
    if (picture.Pixels.Width() == 0) throw std::runtime_error("The picture " + picture.Name + " shows nothing.");
  auto twin = std::ranges::adjacent_find(pictures, {}, &Picture::Name);
  if (twin != pictures.end()) throw std::runtime_error("There are two pictures named " + twin->Name + ".");
}

void Bake(const Order& order) {
  // The last atlas is read completely before WriteAtlas below puts the new one in its place.
  std::vector<Picture> pictures = RenderAll(FindDrawings(order.Art), order.Art, LastBake(order.Atlas));
  std::ranges::move(TakeEmoji(order.Art / "emoji.json", EMOJI_FONT), std::back_inserter(pictures));
  std::ranges::sort(pictures, {}, &Picture::Name);
  CheckPictures(pictures);
  // Without any output the pictures are still rendered and checked.
  if (!order.Atlas.empty()) WriteAtlas(pictures, order.Atlas);
  if (!order.Sheet.empty()) WriteContactSheet(pictures, order.Sheet);
}

// Takes the arguments in pairs of name and value, and a later pair replaces an earlier one of the
// same name. An unknown name, a name without a value or a missing --art makes it false.
bool ReadOrder(std::span<char*> arguments, Order& order) {
  for (; arguments.size() >= 2; arguments = arguments.subspan(2)) {
    std::string_view name = arguments[0];
    if (name == "--art")
      order.Art = arguments[1];
    else if (name == "--atlas")
      order.Atlas = arguments[1];
    else if (name == "--sheet")
      order.Sheet = arguments[1];
    else
      return false;
  }
  return arguments.empty() && !order.Art.empty();
}

}  // namespace
}  // namespace quillon::art

// Returns 0 when all went well, 1 when baking failed and 2 when the arguments are wrong. The first
// argument is the program itself and is skipped.
int main(int count, char** arguments) try {
  quillon::art::Order order;
  if (!quillon::art::ReadOrder({arguments + 1, std::size_t(count - 1)}, order)) {
    std::fprintf(stderr, "artbaker --art FOLDER [--atlas FILE] [--sheet FILE.png]\n");
    return 2;
  }
  quillon::art::Bake(order);
  return 0;
} catch (const std::exception& error) {
  std::fprintf(stderr, "%s\n", error.what());
  return 1;
}
