/*
 * Paints the opening position of a level into a bitmap. PaintLevel deals faces from the seed, fits
 * the used part of the board to the picture, and lists what to draw from the water up, layer by
 * layer. The compositor then paints that list in one go, so its order decides what covers what.
 */
#include "Picture.h"

#include <algorithm>
#include <span>
#include <stdexcept>
#include <tuple>

#include "Trial.h"
#include "data/levels/LevelProblems.h"
#include "engine/draw/ScaledPictures.h"
#include "engine/draw/pixels/Compositor.h"
#include "gameplay/board/TileLook.h"

namespace quillon {
namespace {

constexpr Color Water{0.36f, 0.68f, 0.70f, 1};
constexpr float Margin = 0.03f;

/// The rectangle of the board that tiles lie on, in cells. Small boards come closer, as they do in the game.
Rect AreaOf(const BoardLayout& board) {
  // The edges start at opposite ends so that the first tile sets them all. Without tiles, the
  // result is the smallest area around the middle of the board.
  int left = BoardColumns, right = 0, top = BoardRows, bottom = 0;
  for (int tile = 0; tile < board.Count(); tile++) {
    left = std::min(left, board[tile].X), right = std::max(right, board[tile].X + 2);
    top = std::min(top, board[tile].Y), bottom = std::max(bottom, board[tile].Y + 2);
  }
  // The minimum keeps a few tiles from filling the picture, and the middle stays put: tiles from 4
  // to 12 give a width of 13 that starts at 1.5.
  const float width = float(std::max(right - left, 13)), height = float(std::max(bottom - top, 18));
  return {float(left + right) / 2 - width / 2, float(top + bottom) / 2 - height / 2, width, height};
}

}  // namespace

Bitmap PaintLevel(const LevelCreateData& level, std::uint64_t seed, int width, int height) {
  const Deal deal = Trial(level).DealFrom(seed);
  const BoardLayout& board = *deal.Layout;
  const Sprite* body = Art::Find("tile/body");
  const Sprite* shadow = Art::Find("tile/shadow");
  if (!body || !shadow) throw std::runtime_error("there is no picture of a tile");

  const Rect area = AreaOf(board);
  // The tighter direction decides. At 720 by 900 and the smallest area, 900 / 18 = 50 is less than
  // 720 / 13, and the margins leave 47 pixels a cell.
  const float cell = (1 - 2 * Margin) * std::min(float(width) / area.width, float(height) / area.height);
  const Vec2 middle{float(width) / 2, float(height) / 2};
  const Affine toScreen{1, 0, 0, -1, 0, float(height)};
  ScaledPictures pictures;
  pictures.BeginFrame();
  std::vector<DrawItem> items{ScaledPictures::Draw(Water, {0, 0, float(width), float(height)}, toScreen)};

  std::vector<std::uint16_t> order = board.Order();
  // The loop below needs each layer in one piece. Within a layer, tiles further right and down
  // come later, and the number settles ties, so the order is fully determined.
  std::ranges::sort(order, {}, [&](std::uint16_t tile) {
    return std::tuple(board[tile].Layer, board[tile].X + board[tile].Y, tile);
  });
  auto placeOf = [&](std::uint16_t tile) {
    const Vec2 fromMiddle = Vec2(float(board[tile].X), float(board[tile].Y)) - area.Center();
    // Here y points up while rows count down, so the rectangle starts at the tile's lower edge, 2
    // cells further down.
    return Rect{middle.x + fromMiddle.x * cell, middle.y - (fromMiddle.y + 2) * cell, 2 * cell, 2 * cell};
  };
  for (auto first = order.begin(); first != order.end();) {
    // Shadows lie below all tiles of their layer.
    const std::span layer(
        first, std::find_if(first, order.end(), [&](int tile) { return board[tile].Layer != board[*first].Layer; }));
    for (std::uint16_t tile : layer) items.push_back(pictures.Draw(*shadow, placeOf(tile), toScreen, {}));
    for (std::uint16_t tile : layer) {
      const SpriteLook look{.Tint = board.CoverCounts()[tile] > 0 ? CoveredTileShade : White};
      items.push_back(pictures.Draw(*body, placeOf(tile), toScreen, look));
      const auto face = std::ranges::find(deal.Faces, deal.ItemIds[tile], &ChosenFace::ItemId);
      // A tile without a face or a picture for it stays blank, unlike a missing body or shadow,
      // which throws.
      const SpriteRef picture = face == deal.Faces.end() ? SpriteRef() : PictureOf(FaceCatalogue(), *face);
      if (!picture) continue;
      // Scales the longer side to the face size and keeps the proportions.
      const Vec2 size = picture->Size * (2 * cell * TileFaceSize / std::max(picture->Size.x, picture->Size.y));
      const Vec2 corner = placeOf(tile).Center() - size / 2;
      items.push_back(pictures.Draw(*picture, {corner.x, corner.y, size.x, size.y}, toScreen, look));
    }
    first += std::ssize(layer);
  }

  Bitmap picture(width, height);
  Compositor compositor;
  compositor.SetTarget({picture.Row(0), width, height, width});
  compositor.Draw(items);
  return picture;
}

}  // namespace quillon
