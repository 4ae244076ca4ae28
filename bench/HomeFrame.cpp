#include <memory>

#include "GameInWindow.h"
#include "Measure.h"
#include "PlainBoard.h"
#include "PlainScene.h"
#include "data/records/services/AnalyticsEntity.h"
#include "engine/draw/DrawList.h"
#include "engine/draw/ScaledPictures.h"
#include "framework/core/MorvelBase.h"
#include "home/MetaScene.h"
#include "home/icons/BaseHomeIcon.h"
#include "services/SDKController.h"

namespace quillon {

/// The real home with its person and all its icons.
static std::shared_ptr<GameInWindow> FullHome() {
  constexpr int settlingFrames = 600;
  auto ours = std::make_shared<GameInWindow>(60);
  ours->ShowUntil([] { return *MetaScene::IsCharacterInitialized; });
  // He has been asked often enough; the store's question would stop the game.
  SDKController::Instance()->AnalyticsEntity->ReviewEntity.ReviewRequestCount = 3;
  ours->ShowUntil([] { return *MetaScene::ArePagesInitialized; });
  for (int frame = 0; frame < settlingFrames; ++frame) ours->ShowFrame();

  // Whatever has opened by itself meanwhile is not what is measured.
  for (const char* front : {"Popups", "Tutorial"}) MorvelScene::Current()->Owner().FindChild(front)->SetActive(false);
  std::vector<BaseHomeIconOuter*> icons;
  MorvelScene::Current()->Owner().GetAllInChildren(icons);
  for (BaseHomeIconOuter* icon : icons) icon->Enable();
  return ours;
}

/// Beside a plain loop that shows the same pictures at the same places.
Measure MeasureHomeFrame() {
  constexpr int recordedFrames = 120;
  auto ours = FullHome();
  auto plain = std::make_shared<PlainScene>();
  DrawList list;
  ScaledPictures pictures;
  std::vector<DrawItem> items;
  for (int frame = -recordedFrames; frame < recordedFrames; ++frame) {
    ours->ShowFrame();
    pictures.BeginFrame();
    items.clear();
    list.Gather();
    list.Draw(pictures, items);
    if (frame >= 0) plain->AddFrame(items);  // all pictures are sharp by then
  }
  // Six frames to a round, since the person doesn't take a new pose in each.
  auto six = [](const std::function<void()>& showFrame) {
    return TimeOf([&] {
             for (int frame = 0; frame < 6; ++frame) showFrame();
           }) /
           6;
  };
  return {0.5, [=] { return six([&] { ours->ShowFrame(); }); },
          [=, frame = 0]() mutable { return six([&] { plain->Show(frame++); }); }};
}

/// Left alone for a while, beside a plain loop that hands the desktop a finished picture as often.
Measure MeasureHomeIdle() {
  constexpr int untilItRests = 75 * 60;
  auto ours = FullHome();
  for (int frame = 0; frame < untilItRests; ++frame) ours->ShowFrame();
  auto plain = std::make_shared<PlainBoard>();
  plain->Show(0);
  return {1.5, [ours] { return ProcessorTimeOf([&] { ours->ShowFrame(); }); },
          [plain] { return ProcessorTimeOf([&] { plain->ShowAgain(); }); }};
}

}  // namespace quillon
