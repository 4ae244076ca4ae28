#include "gameplay/scene/BoardCamera.h"

#include "app/CombinedSceneController.h"
#include "framework/utils/UtilsScreen.h"
#include "gameplay/board/TileGenerator.h"
#include "services/MediationSDKController.h"

namespace quillon {

static Ref<Camera> GameplayCamera() { return Ref(CombinedSceneController::Instance())->GameplayCamera; }

void BoardCamera::SetCamera(const TileList& tiles, Object& board) {
  const Ref<Camera> camera = GameplayCamera();
  // The middle of the cells in use. A board always counts as reaching from column 0 and row 22 on.
  std::int32_t maxX = 0, maxY = 0, minX = 22, minY = 22;
  Vec2 low, high;
  for (const Ref<TileItem>& tile : tiles) {
    const GridData& cell = tile->TileItemData->GridData;
    if (cell.X > maxX) maxX = cell.X, high.x = cell.TransformPosition.x;
    if (cell.X < minX) minX = cell.X, low.x = cell.TransformPosition.x;
    if (cell.Y > maxY) maxY = cell.Y, low.y = cell.TransformPosition.y;
    if (cell.Y < minY) minY = cell.Y, high.y = cell.TransformPosition.y;
  }
  // Its share of a window that isn't narrow: a narrow one has as much more to show as it is higher.
  const float banner = MediationSDKController::GetBannerOffset(/*includeSafeArea=*/false) / (2 * GetCameraSize());
  ratio_ = TileGenerator::CalculateTileAreaRatio(tiles);
  // Between the bar above and the tray, at every size; tiles stand that much below their cells.
  Vec2 above{0, ratio_ + 0.68f};
  if (banner > 0) {
    // The tray has risen by the banner's height. A board that no longer fits gets smaller, and stays in the middle.
    constexpr float shareOfBoard = 0.62f;
    const float height = high.y - low.y + *TileGenerator::TileScale;
    ratio_ = std::max(ratio_, height / (2 * LargestSize * (shareOfBoard - banner)));
    above.y = ratio_ + 0.68f + banner * GetCameraSize() - TileItem::WhenBannerGoes;
  }
  board.Place().SetPosition(camera->Place().Position().Flat() + above - (low + high) / 2);
}

void BoardCamera::FitScreen() {
  fittedAspect_ = UtilsScreen::ScreenAspectRatio();
  constexpr float narrowest = View::SmallestCanvas.x / View::SmallestCanvas.y;
  GameplayCamera()->Size = GetCameraSize() * std::max(1.f, narrowest / fittedAspect_);
}

bool BoardCamera::IsFitted() const { return UtilsScreen::ScreenAspectRatio() == fittedAspect_; }

}  // namespace quillon
