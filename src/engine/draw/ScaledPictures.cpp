#include "engine/draw/ScaledPictures.h"

#include <bit>
#include <cmath>
#include <utility>

namespace quillon {
namespace {

constexpr float SlowStep = 2;        // pixels a frame; faster than this, nobody sees whole pixels
constexpr float Still = 1 / 1024.f;  // less than this is no movement
constexpr float LongestSide = 8192;  // larger ones are drawn from smaller copies
constexpr float MostPixels = 3840 * 2400;
constexpr float FrameBudget = 150'000;  // for new copies, in pixels made: a few milliseconds
constexpr float Trifle = FrameBudget / 16;

bool IsNear(Vec2 a, Vec2 b, float by) { return std::abs(a.x - b.x) < by && std::abs(a.y - b.y) < by; }

Vec2 SizeOf(const PixelView& picture) { return {float(picture.Width), float(picture.Height)}; }

float WholeSize(float size) { return std::clamp(std::round(size), 1.f, LongestSide); }

/// The rectangle of a sprite's pixels when the sprite lies over another one.
Rect DrawnOver(const Sprite& sprite, const Rect& over) {
  const Rect& drawn = sprite.Drawn;
  if (!sprite.Border.IsEmpty()) {
    return {over.x + drawn.x, over.y + drawn.y, over.width + drawn.width - sprite.Size.x,
            over.height + drawn.height - sprite.Size.y};
  }
  Vec2 scale{over.width / sprite.Size.x, over.height / sprite.Size.y};
  return {over.x + drawn.x * scale.x, over.y + drawn.y * scale.y, drawn.width * scale.x, drawn.height * scale.y};
}

/// One direction of a picture with borders, in its units.
struct Span {
  float Start, End;  ///< as much of it as isn't stretched
  int Size;          ///< of the new picture, in pixels
  float PerUnit;     ///< pixels of the new picture

  /// How large the ends may be in it, 1 at the most.
  float Room() const { return std::min(1.f, float(Size) / std::max((Start + End) * PerUnit, 1e-6f)); }
  Stretching Stretch(float oldPerUnit, float room) const {
    return {Size, Start * oldPerUnit, End * oldPerUnit, Start * PerUnit * room, End * PerUnit * room};
  }
};

/// Takes off what lies past a straight edge.
void CutStraight(PixelView& picture, Affine& place, FillFrom from, float share) {
  share = AsShare(share);
  int width = picture.Width, height = picture.Height;
  if (from == FillFrom::Left || from == FillFrom::Right) {
    picture.Width = int(std::round(float(width) * share));
  } else {
    picture.Height = int(std::round(float(height) * share));
  }
  int left = from == FillFrom::Right ? width - picture.Width : 0;
  int top = from == FillFrom::Bottom ? height - picture.Height : 0;
  picture.Pixels += std::ptrdiff_t(top) * picture.Stride + left;
  place = place * Affine::Move({float(left), float(top)});
}

}  // namespace

struct ScaledPictures::Wish {
  const Sprite& Of;
  const SpriteLook& Look;
  Rect Drawn;

  bool HasBorder() const { return !Of.Border.IsEmpty(); }
  bool IsPlain() const { return !HasBorder() && Look.Colors == Recoloring{} && Look.Fill != FillFrom::Clockwise; }

  /// For something that won't keep its size: that of the picture's own pixels, halved as often as it can be.
  Vec2 SizeForAWhile(Vec2 shown) const {
    Vec2 size = HasBorder() ? Drawn.Size() * Of.PixelsPerUnit : SizeOf(Of.Pixels);
    while (size.x >= shown.x * 2) size.x /= 2;
    while (size.y >= shown.y * 2) size.y /= 2;
    return size;
  }

  Key Name() const {
    Key key{Of.Pixels.Id};
    if (Look.Colors != Recoloring{}) {
      key[1] = std::uint32_t(int(Look.Colors.HueDegrees)) << 16 |
               std::uint32_t(std::clamp(Look.Colors.Saturation, 0.f, 3.f) * 80 + 1) << 8 |
               std::uint32_t(std::clamp(Look.Colors.Value, 0.f, 3.f) * 80 + 1);
    }
    if (Look.Fill == FillFrom::Clockwise) key[2] = 1 + std::uint32_t(AsShare(Look.FillShare) * 1024);
    if (HasBorder()) {
      key[3] = std::bit_cast<std::uint32_t>(Drawn.width);
      key[4] = std::bit_cast<std::uint32_t>(Drawn.height);
    }
    return key;
  }

  /// The work for a copy, counted in its pixels. Reading one of the picture's is cheaper than making one.
  float Cost(Vec2 size) const {
    return size.x * size.y * (Look.Colors == Recoloring{} ? 1 : 2) + float(Of.Pixels.Width * Of.Pixels.Height) / 2;
  }

  void DrawRows(Bitmap& picture, int top, int bottom) const {
    const int width = picture.Width(), height = picture.Height();
    Stretching across{width}, down{height};
    if (HasBorder()) {
      const SpriteBorder& border = Of.Border;
      const Rect& drawn = Of.Drawn;
      const Span wide{std::max(0.f, border.Left - drawn.x),
                      std::max(0.f, border.Right + drawn.x + drawn.width - Of.Size.x), width,
                      float(width) / Drawn.width};
      const Span high{std::max(0.f, border.Top + drawn.y + drawn.height - Of.Size.y),
                      std::max(0.f, border.Bottom - drawn.y), height, float(height) / Drawn.height};
      // Where one direction lacks room the borders get smaller in both, so that round corners stay round.
      const float room = std::min(wide.Room(), high.Room());
      across = wide.Stretch(Of.PixelsPerUnit, room);
      down = high.Stretch(Of.PixelsPerUnit, room);
    }
    ResizeRows(Of.Pixels, across, down, top, bottom, picture);
    if (Look.Colors != Recoloring{}) RecolorRows(picture, Look.Colors, top, bottom);
    if (Look.Fill == FillFrom::Clockwise && bottom == height) CutSector(picture, AsShare(Look.FillShare));
  }
};

std::size_t ScaledPictures::KeyHash::operator()(const Key& key) const {
  std::uint64_t hash = 0;
  for (std::uint32_t part : key) hash = (std::rotl(hash, 23) ^ part) * 0x9E3779B97F4A7C15;
  return hash ^ hash >> 32;
}

void ScaledPictures::BeginFrame() {
  ++frame_;
  spent_ = 0;
  answers_.resize(asked_);
  asked_ = 0;
  if (looksForUse_) Forget();
  looksForUse_ = bytes_ > mostBytes_;
}

DrawItem ScaledPictures::Draw(Color color, const Rect& over, const Affine& toScreen, const PixelRect& clip) {
  static const std::uint32_t pixel = 0xFFFFFFFF;
  static const PixelView white{&pixel, 1, 1, 1, NextPictureId()};
  return {white, toScreen * Affine{over.width, 0, 0, over.height, over.x, over.y}, color, clip};
}

DrawItem ScaledPictures::Draw(const Sprite& sprite, const Rect& over, const Affine& toScreen, const SpriteLook& look) {
  Wish wish{sprite, look, DrawnOver(sprite, over)};
  if (asked_ == answers_.size()) answers_.emplace_back();
  Answer& answer = answers_[asked_++];
  const SpriteBorder& border = sprite.Border;
  const Rect& drawn = wish.Drawn;
  Fingerprint question = Fingerprint()
                             .Add(sprite.Pixels.Id, std::uint64_t(look.Fill))
                             .Add(border.Left, border.Bottom, border.Right, border.Top)
                             .Add(drawn.x, drawn.y, drawn.width, drawn.height)
                             .Add(toScreen.a, toScreen.b, toScreen.c, toScreen.d)
                             .Add(toScreen.x, toScreen.y, look.FillShare, 0.f)
                             .Add(look.Colors.HueDegrees, look.Colors.Saturation, look.Colors.Value, 0.f);
  if (!answer.IsFinal || looksForUse_ || answer.Question != question) {
    answer.Question = question;
    Work(answer, wish, toScreen);
  }
  return {answer.Picture, answer.Place, look.Tint, look.Clip, look.Mode};
}

void ScaledPictures::Work(Answer& answer, const Wish& wish, const Affine& toScreen) {
  const auto& [sprite, look, drawn] = wish;
  bool isNew = std::exchange(answer.Of, sprite.Pixels.Id) != sprite.Pixels.Id;
  Vec2 corner = toScreen * Vec2{drawn.x, drawn.y + drawn.height};
  Vec2 across = toScreen.Direction({drawn.width, 0}), down = toScreen.Direction({0, -drawn.height});
  Vec2 size{across.Length(), down.Length()};
  if (!(size.x > Still && size.y > Still && size.x < 1e6f && size.y < 1e6f)) {
    answer = {};
    return;
  }

  answer.At = isNew ? Spot{corner, size} : Follow(answer.At, {corner, size});
  Motion motion = answer.At.Moving;
  const Rect box = toScreen.BoundsOf(drawn);
  if (PixelRect::Nearest({box.x - 2, box.y - 2, box.width + 4, box.height + 4}).Intersection(look.Clip).IsEmpty()) {
    answer.Picture = {};
    answer.IsFinal = false;
    return;
  }

  bool upright = across.y == 0 && down.x == 0 && across.x > 0 && down.y > 0;
  if (upright && (motion == Motion::Resting || motion == Motion::Rushing)) {
    // Both edges go to whole pixels, so that neighbours still touch.
    Vec2 end{std::round(corner.x + size.x), std::round(corner.y + size.y)};
    corner = {std::round(corner.x), std::round(corner.y)};
    size = {std::max(end.x - corner.x, 1.f), std::max(end.y - corner.y, 1.f)};
  }
  PixelView picture = Find(wish, size, motion);
  const Vec2 found = SizeOf(picture);
  answer.IsFinal = motion == Motion::Resting && IsNear(found, size, 0.51f);
  if (upright && motion == Motion::Rushing && IsNear(found, size, 1.5f)) size = found;
  if (upright) across = {size.x, 0}, down = {0, size.y};
  across = across / found.x;
  down = down / found.y;
  answer.Place = {across.x, across.y, down.x, down.y, corner.x, corner.y};
  answer.Picture = picture;
  if (look.Fill != FillFrom::Whole && look.Fill != FillFrom::Clockwise) {
    CutStraight(answer.Picture, answer.Place, look.Fill, look.FillShare);
  }
}

/// Sees how something moves from where it was a frame ago.
ScaledPictures::Spot ScaledPictures::Follow(const Spot& before, Spot now) {
  bool isSlow = IsNear(now.Corner, before.Corner, SlowStep);
  if (!IsNear(now.Size, before.Size, Still)) {
    now.Moving = Motion::Growing;
  } else if (!isSlow) {
    now.Moving = Motion::Rushing;
  } else if (!IsNear(now.Corner, before.Corner, Still)) {
    now.Moving = Motion::Sliding;
  } else if (before.QuietFrames < RestAfter) {
    now.Moving = before.Moving;
    now.QuietFrames = before.QuietFrames + 1;
    return now;
  }
  // What was fast may rest at once; perhaps it is only another one that has taken the place in the list.
  bool mayRest = now.Moving == Motion::Resting || !isSlow;
  now.QuietFrames = mayRest ? RestAfter : 0;
  return now;
}

/// The nearest in size of the copies that fit.
template <class Copy, class Fits>
static Copy* Closest(std::span<Copy> copies, Vec2 size, const Fits& fits) {
  Copy* best = nullptr;
  float least = 0;
  for (Copy& copy : copies) {
    const Vec2 found = SizeOf(copy.View);
    const float distance = std::abs(found.x - size.x) + std::abs(found.y - size.y);
    if (!fits(found) || (best && distance >= least)) continue;
    best = &copy;
    least = distance;
  }
  return best;
}

ScaledPictures::Choice ScaledPictures::Choose(const Wish& wish, std::span<Copy> copies, Vec2 size, Motion motion) {
  if (motion == Motion::Growing) {
    // A panel that pops up will soon be needed in the size at which it stays.
    const Vec2 resting = wish.Drawn.Size() * wish.Look.RestingScale;
    const bool popsUp = wish.HasBorder() && resting.x >= size.x * 0.8f && resting.y >= size.y * 0.8f;
    if (popsUp) size = resting;
    // A copy that is a little too small or up to twice too large looks well enough.
    Copy* near = Closest(copies, size, [&](Vec2 found) {
      return found.x >= size.x * 0.8f && found.x <= size.x * 2 && found.y >= size.y * 0.8f && found.y <= size.y * 2;
    });
    if (near) return {.From = near};
    if (!popsUp) size = wish.SizeForAWhile(size);
  }
  while (size.x * size.y > MostPixels) size = size / 2;
  size = {WholeSize(size.x), WholeSize(size.y)};
  if (wish.IsPlain() && size == SizeOf(wish.Of.Pixels)) return {};
  const float slack = motion == Motion::Sliding || motion == Motion::Rushing ? 1.5f : 0.5f;
  Copy* same = Closest(copies, size, [&](Vec2 found) { return IsNear(found, size, slack); });
  if (same) return {.From = same};

  // A plain picture can stand in for its copy, so a rougher one is no help.
  const float roughest = wish.IsPlain() ? 0.8f : 0.3f;
  Copy* standIn = Closest(copies, size, [&](Vec2 found) { return found.x >= size.x * roughest; });
  const bool isRough = !wish.IsPlain() && (!standIn || float(standIn->View.Width) < size.x * 0.8f);
  return {.From = standIn, .Better = size, .IsUrgent = isRough};
}

PixelView ScaledPictures::Find(const Wish& wish, Vec2 size, Motion motion) {
  Family& family = families_[wish.Name()];
  const Choice choice = Choose(wish, family, size, motion);
  if (choice.From) choice.From->LastUsed = frame_;
  if (choice.Better) {
    if (std::optional<Bitmap> better = MakeInTurn(wish, choice)) return Keep(family, std::move(*better));
  }
  if (choice.From) return choice.From->View;
  if (wish.IsPlain()) return wish.Of.Pixels;
  return Keep(family, MakeNow(wish, {WholeSize(choice.Better->x * 0.4f), WholeSize(choice.Better->y * 0.4f)}));
}

PixelView ScaledPictures::Keep(Family& family, Bitmap pixels) {
  Copy& copy = family.emplace_back(std::move(pixels), PixelView{}, frame_);
  copy.View = copy.Pixels.View();
  bytes_ += copy.Bytes();
  return copy.View;
}

std::optional<Bitmap> ScaledPictures::MakeInTurn(const Wish& wish, const Choice& choice) {
  const bool othersAreUrgent = lastRoughFrame_ > 0 && lastRoughFrame_ + 1 >= frame_;
  if (othersAreUrgent && !choice.IsUrgent) return std::nullopt;
  std::optional<Bitmap> pixels = Make(wish, *choice.Better);
  if (!pixels && choice.IsUrgent) lastRoughFrame_ = frame_;
  return pixels;
}

std::optional<Bitmap> ScaledPictures::Make(const Wish& wish, Vec2 size) {
  const float cost = wish.Cost(size);
  if (cost > FrameBudget) return GoOnWith(wish, size);
  // A rough copy of something small would hardly be cheaper.
  const bool isDue = spent_ + cost <= FrameBudget || (!wish.IsPlain() && size.x * size.y < Trifle);
  return isDue ? std::optional(MakeNow(wish, size)) : std::nullopt;
}

Bitmap ScaledPictures::MakeNow(const Wish& wish, Vec2 size) {
  spent_ += wish.Cost(size);
  Bitmap pixels(int(size.x), int(size.y));
  wish.DrawRows(pixels, 0, pixels.Height());
  return pixels;
}

std::optional<Bitmap> ScaledPictures::GoOnWith(const Wish& wish, Vec2 size) {
  Unfinished& copy = unfinished_;
  const int width = int(size.x), height = int(size.y);
  if (copy.Of != wish.Name() || copy.Pixels.Width() != width || copy.Pixels.Height() != height) {
    if (copy.Of != Key{} && copy.LastUsed + 1 >= frame_) return std::nullopt;  // one at a time
    copy = {.Of = wish.Name(), .Pixels = Bitmap(width, height)};
  }
  if (std::exchange(copy.LastUsed, frame_) == frame_) return std::nullopt;
  const float costOfRow = wish.Cost(size) / size.y;
  const int rows = std::min(int(std::max(FrameBudget - spent_, Trifle) / costOfRow) + 1, height - copy.Rows);
  spent_ += costOfRow * float(rows);
  wish.DrawRows(copy.Pixels, copy.Rows, copy.Rows + rows);
  if ((copy.Rows += rows) < height) return std::nullopt;
  return std::exchange(copy, {}).Pixels;
}

/// Lets go of the copies that were not used for the longest time, until there is some room again.
void ScaledPictures::Forget() {
  std::vector<std::pair<std::uint64_t, std::size_t>> ages;
  for (const auto& [key, family] : families_) {
    for (const Copy& copy : family) ages.emplace_back(copy.LastUsed, copy.Bytes());
  }
  std::ranges::sort(ages);
  std::uint64_t last = 0;
  std::size_t left = bytes_;
  for (const auto& [used, bytes] : ages) {
    if ((left <= mostBytes_ / 16 * 15 && used != last) || used + 1 >= frame_) break;
    last = used;
    left -= bytes;
  }
  for (auto& [key, family] : families_) {
    std::erase_if(family, [&](const Copy& copy) { return copy.LastUsed <= last; });
  }
  std::erase_if(families_, [](const auto& entry) { return entry.second.empty(); });
  bytes_ = left;
}

}  // namespace quillon
