#pragma once
#include <array>
#include <optional>
#include <span>
#include <unordered_map>
#include <vector>

#include "engine/draw/DrawItem.h"
#include "engine/draw/Sprite.h"
#include "engine/draw/pixels/Fingerprint.h"
#include "engine/draw/pixels/Retouch.h"

namespace quillon {

/// Which part of a picture shows: gauges fill up, rings close.
enum class FillFrom : std::uint8_t { Whole, Left, Right, Bottom, Top, Clockwise };

/// All that can be asked of a sprite besides its place.
struct SpriteLook {
  Color Tint = White;
  Recoloring Colors = {};  ///< kept as a copy, so don't change it every frame for large pictures
  FillFrom Fill = FillFrom::Whole;
  float FillShare = 1;  ///< 0 to 1
  PixelRect Clip = Everywhere;
  Blend Mode = Blend::Over;
  float RestingScale = 0;  ///< pixels to a unit once all animations are over, if known
};

/// Turns sprites in the world into items on the screen. What rests is drawn from a copy of exactly its size on the
/// screen, on whole pixels: sharp, and as fast as copying. What drifts slowly moves in parts of a pixel, and what grows
/// or shrinks is drawn from the nearest copy there is. Borders, other colours and rings are worked into the copies too.
/// A frame spends only so much on new copies, and nothing on what lies outside its clip; until a copy has had its turn,
/// a rougher one stands in.
///
/// Whether something moves is seen by comparing with the last frame, so every frame must ask for all that it shows.
/// Items are good for one frame. For the main thread only.
class ScaledPictures {
 public:
  /// Copies that went unused the longest go when there are more bytes of them than this.
  void SetMostBytes(std::size_t bytes) { mostBytes_ = bytes; }

  void BeginFrame();

  /// A sprite laid over a rectangle of the world: stretched as a whole, or between its borders if it has any.
  /// `toScreen` leads from the rectangle's space (y up) to the screen's pixels (y down).
  DrawItem Draw(const Sprite& sprite, const Rect& over, const Affine& toScreen, const SpriteLook& look = {});

  /// A rectangle of one colour.
  static DrawItem Draw(Color color, const Rect& over, const Affine& toScreen, const PixelRect& clip = Everywhere);

  /// Memory that the copies take.
  std::size_t Bytes() const { return bytes_; }
  /// This frame has worked on a copy.
  bool IsBusy() const { return spent_ > 0; }

 private:
  struct Copy {
    Bitmap Pixels;
    PixelView View;
    std::uint64_t LastUsed = 0;

    std::size_t Bytes() const { return sizeof(Copy) + std::size_t(View.Width) * std::size_t(View.Height) * 4; }
  };

  static constexpr int RestAfter = 5;  ///< frames: what swings turns back before

  enum class Motion { Resting, Sliding, Rushing, Growing };

  /// Where a picture lies on the screen: its upper left corner and the lengths of its sides.
  struct Spot {
    Vec2 Corner, Size;
    Motion Moving = Motion::Resting;
    int QuietFrames = RestAfter;
  };

  /// Picture, colours, filled part and, with borders, the size in the world.
  using Key = std::array<std::uint32_t, 5>;
  struct KeyHash {
    std::size_t operator()(const Key& key) const;
  };

  struct Wish;  // what a copy must look like

  /// A copy and its place, kept to be given again to what has not changed.
  struct Answer {
    Fingerprint Question;
    std::uint32_t Of = 0;  ///< the picture that was asked for
    Spot At;
    PixelView Picture;
    Affine Place;
    bool IsFinal = false;  ///< it can't get any better, so the same question gets it again
  };

  /// A copy too large for one frame, which gets some more rows in each.
  struct Unfinished {
    Key Of{};
    Bitmap Pixels;
    int Rows = 0;
    std::uint64_t LastUsed = 0;
  };
  using Family = std::vector<Copy>;  ///< all copies of one picture in one look

  static Spot Follow(const Spot& before, Spot now);
  void Work(Answer& answer, const Wish& wish, const Affine& toScreen);
  /// What to draw a wish from, and whether there should be something better.
  struct Choice {
    Copy* From = nullptr;  ///< none: the picture itself, unless it is too different
    std::optional<Vec2> Better;
    bool IsUrgent = false;  ///< what there is looks rough
  };
  /// Looks at nothing but these.
  static Choice Choose(const Wish& wish, std::span<Copy> copies, Vec2 size, Motion motion);
  PixelView Find(const Wish& wish, Vec2 size, Motion motion);
  PixelView Keep(Family& family, Bitmap pixels);
  /// None if it has to wait for a later frame.
  std::optional<Bitmap> MakeInTurn(const Wish& wish, const Choice& choice);
  std::optional<Bitmap> Make(const Wish& wish, Vec2 size);
  Bitmap MakeNow(const Wish& wish, Vec2 size);
  /// None until it is whole.
  std::optional<Bitmap> GoOnWith(const Wish& wish, Vec2 size);
  void Forget();

  std::vector<Answer> answers_;  ///< in the order in which they are asked for, which is mostly that of the last frame
  std::size_t asked_ = 0;
  bool looksForUse_ = false;  ///< this frame looks for each copy anew, to see which ones can go
  std::unordered_map<Key, Family, KeyHash> families_;
  Unfinished unfinished_;
  std::size_t mostBytes_ = 128 << 20;
  std::size_t bytes_ = 0;
  std::uint64_t frame_ = 1;
  std::uint64_t lastRoughFrame_ = 0;  ///< the last one that showed a blurred panel; 0: none
  float spent_ = 0;                   ///< on the copies of this frame, see `Wish::Cost`
};

}  // namespace quillon
