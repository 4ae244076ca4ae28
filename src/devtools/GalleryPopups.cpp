/*
 * Shows the game's popups where no game need be running. OnCreated makes the few game objects that
 * popups lean on, unless a GameController is there already. OpenPopup then looks up a layout,
 * gives it a plain popup component if it has none, and passes SetUp to Show, so that the kinds
 * known here are filled with made-up data.
 */
#include "devtools/GalleryPopups.h"

#include "app/ContentDownloader.h"
#include "app/GameController.h"
#include "app/Localizer.h"
#include "data/assets/ObstacleData.h"
#include "data/levels/LevelCreateData.h"
#include "engine/scene/Instantiate.h"
#include "engine/scene/Layouts.h"
#include "engine/scene/Scenes.h"
#include "framework/popups/MadeChangesPopup.h"
#include "framework/popups/RewardedVideoPopup.h"
#include "framework/popups/UpdateRequiredPopup.h"
#include "framework/widgets/MorvelButton.h"
#include "gameplay/popups/GameplaySettingsPopup.h"
#include "gameplay/popups/LevelFailPopup.h"
#include "gameplay/popups/LevelQuitPopup.h"
#include "gameplay/popups/LevelWinPopup.h"
#include "gameplay/popups/ObstacleUnlockPopup.h"
#include "gameplay/popups/TimedLevelPopup.h"

namespace quillon {
namespace {

/// A popup that does nothing yet: any of its buttons closes it.
class SamplePopup : public BasePopup {
 public:
  std::string GetName() const override { return ""; }
  void OnCreated() override {
    BasePopup::OnCreated();
    std::vector<MorvelButton*> buttons;
    Owner().GetAllInChildren(buttons);
    for (MorvelButton* button : buttons) button->ClickAction.Add([this] { ClosePopupClick(true); }, this);
  }
};

/// As after a lost or won level, although there is none.
void SetUpForLevel(BasePopup& popup) {
  // One made-up level serves both the fail and the win popup. Each cast below gives null for a
  // popup of another kind, so only the matching lines act.
  auto level = std::make_shared<LevelCreateData>();
  // The level data must exist first, as the next two lines write through it.
  level->LevelData.emplace();
  level->LevelData->Type = LevelData::LevelType::SuperHard;
  level->LevelData->EndType = LevelData::LevelEndType::Continue;
  if (auto* fail = dynamic_cast<LevelFailPopup*>(&popup)) {
    fail->Initialize({.Type = ResultType::CapacityExceed, .LevelData = level, .Price = 900}, 0);
    fail->BannerText->Place().SetLocalScale(1);
  }
  if (auto* settings = dynamic_cast<GameplaySettingsPopup*>(&popup)) settings->Initialize({});
  if (auto* win = dynamic_cast<LevelWinPopup*>(&popup)) win->Initialize(level);
  if (auto* quit = dynamic_cast<LevelQuitPopup*>(&popup)) quit->Initialize(2, true, {});
  if (auto* timed = dynamic_cast<TimedLevelPopup*>(&popup)) timed->Initialize(90);
  if (auto* news = dynamic_cast<ObstacleUnlockPopup*>(&popup))
    news->Initialize(Assets::Find<ObstacleData>("SeeThroughTileX2"));
}

void SetUp(BasePopup& popup) {
  if (auto* update = dynamic_cast<UpdateRequiredPopup*>(&popup)) update->Initialize(false, "0");
  if (auto* changes = dynamic_cast<MadeChangesPopup*>(&popup)) changes->Initialize();
  SetUpForLevel(popup);
  if (auto* reward = dynamic_cast<RewardedVideoPopup*>(&popup)) reward->Initialize(RewardedVideoPopupType::Shop);
}

}  // namespace

void GalleryPopups::OnCreated() {
  // The base is set up in either case, before the check below can return.
  PopupManager::OnCreated();
  // Popups open only in a game.
  if (GameController::Instance()) return;
  Object& game = Object::Make("Game");
  game.Add<GameController>();
  game.Add<ContentDownloader>().MainAssetHolder = std::make_shared<MainAssetHolder>();
  Instantiate(*Layouts::Find<Localizer>("Localizer")).Initialize();
}

void GalleryPopups::OpenPopup(std::string layout) {
  Object* popup = Layouts::Find(layout);
  // The component goes onto the layout itself, before Show is given the layout's name. The test
  // for BasePopup also keeps a second opening of the same layout from adding another one.
  if (popup && !popup->Get<BasePopup>()) popup->Add<SamplePopup>().OpenAnimation = true;
  Show(layout, {}, SetUp);
}

void GalleryPopups::OnEvent(CoreEvents::OpenFirstScene) { Scenes::Load(0, SceneMode::Alone); }

}  // namespace quillon
