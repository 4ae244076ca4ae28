// The board as the game shows it: objects in the world, tweens, a heads-up display with text, and the window.
#include <SDL.h>

#include <memory>

#include "Measure.h"
#include "PlainBoard.h"
#include "engine/Run.h"
#include "engine/draw/SpriteRenderer.h"
#include "engine/draw/View.h"
#include "engine/scene/Object.h"
#include "engine/system/Folders.h"
#include "engine/system/Window.h"
#include "engine/tween/Tweens.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Text.h"

namespace quillon {
namespace {

enum class Tiles { Resting, Moving };

class OurBoard {
 public:
  // The sprites must be complete before the first Place, because renderers keep pointers into the
  // vector and growing it would move them.
  explicit OurBoard(Tiles tiles) : window_("bench", {DrawnBoard::Width, DrawnBoard::Height}), run_(Surroundings()) {
    // Turns pixels into the units of sprites, so that each picture appears at its own size in
    // pixels, as in the plain program.
    const float unitsPerPixel = SpriteRenderer::UnitsToAWorldUnit / View::ToPixels().a;
    for (const Bitmap& picture : board_.Pictures()) {
      Vec2 size = Vec2{float(picture.Width()), float(picture.Height())} * unitsPerPixel;
      // The sprite gets a view of the pixels, not a copy. They belong to board_, which is declared
      // earlier and so is destroyed later.
      sprites_.push_back({"", size, {0, 0, size.x, size.y}, {}, picture.View(), 1 / unitsPerPixel});
    }
    for (const DrawnBoard::Quad& quad : board_.Quads(0)) {
      // Letters are left out, since the labels written below are real text in their place.
      if (quad.Picture != DrawnBoard::Letter) Place(quad);
    }
    Write("Level 12", 0.2f);
    Write("1,250 coins", 0.5f);
    Write("74 left", 0.8f);
    // Walks back from the end of tiles_, so the same 50 tiles move as in the plain program. For a
    // resting board the condition fails at once. The tweens repeat without end, so there is
    // movement in every round.
    for (std::size_t i = 0; tiles == Tiles::Moving && i < DrawnBoard::MovingTiles; ++i) {
      Object& tile = *tiles_[tiles_.size() - 1 - i];
      Tweens::LocalMove(&tile, tile.Place().LocalPosition() + Vec3{1, 0.6f}, 0.5f).Loops(-1, Loop::BackAndForth);
    }
  }

  void ShowFrame() {
    window_.Poll();
    run_.SetTarget(window_.Target());
    run_.Step(1 / 60.);
    window_.Show(run_.Changed());
  }

 private:
  static RunSurroundings Surroundings() {
    RunSurroundings surroundings;
    surroundings.Assets = Folders::Assets();
    surroundings.Built = Folders::Built();
    surroundings.ScreenSize = {DrawnBoard::Width, DrawnBoard::Height};
    return surroundings;
  }

  /// A tile's face stands on the tile and moves with it.
  void Place(const DrawnBoard::Quad& quad) {
    bool isFace = quad.Picture >= DrawnBoard::FirstFace;
    // Taking the last tile as parent relies on Quads listing each face right after its tile.
    Object& object = Object::Make("Picture", isFace ? tiles_.back() : nullptr);
    object.Add<SpriteRenderer>().Sprite = &sprites_[quad.Picture];
    const Bitmap& picture = board_.Pictures()[quad.Picture];
    // A quad tells its upper left corner, counted from the top, while objects are placed by their
    // middle with y going up. A tile of 80 by 96 at (40, 150) has its middle at (80, 198), which
    // becomes (80, 1082).
    Vec2 middle{float(quad.Left) + float(picture.Width()) / 2, float(quad.Top) + float(picture.Height()) / 2};
    object.Place().SetPosition(View::ToWorld({middle.x, DrawnBoard::Height - middle.y}));
    if (quad.Picture == DrawnBoard::Tile) tiles_.push_back(&object);
  }

  void Write(const char* words, float across) {
    // The first label creates the canvas and the later ones share it.
    if (!canvas_) {
      canvas_ = &Object::Make("Display");
      canvas_->Place().AddRect();
      canvas_->Add<Canvas>();
    }
    Object& label = Object::Make("Label", canvas_);
    label.Place().AddRect();
    label.Place().SetAnchors({across, 0.95f}, {across, 0.95f});
    label.Place().SetSize({300, 80});
    label.Add<Text>().SetContent(words);
  }

  Window window_;
  DrawnBoard board_;
  std::vector<Sprite> sprites_;
  Run run_;
  std::vector<Object*> tiles_;
  Object* canvas_ = nullptr;
};

}  // namespace

Measure MeasureFrame() {
  auto ours = std::make_shared<OurBoard>(Tiles::Moving);
  auto plain = std::make_shared<PlainBoard>();
  return {1, [ours] { return TimeOf([&] { ours->ShowFrame(); }); },
          [plain, frame = 0]() mutable { return TimeOf([&] { plain->Show(frame++); }); }};
}

/// A screen on which nothing happens.
Measure MeasureIdle() {
  auto ours = std::make_shared<OurBoard>(Tiles::Resting);
  auto plain = std::make_shared<PlainBoard>();
  // ShowAgain only hands over what the window's surface already holds, so the board has to be
  // drawn once before.
  plain->Show(0);
  return {1.5, [ours] { return ProcessorTimeOf([&] { ours->ShowFrame(); }); },
          [plain] { return ProcessorTimeOf([&] { plain->ShowAgain(); }); }};
}

}  // namespace quillon
