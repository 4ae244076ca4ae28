/*
 * Builds the buttons for item ids and kinds of tile from templates and the sprite manager's
 * pictures. A click only raises an event with the id or kind; the tiles are changed elsewhere. The
 * id buttons also listen, to show new counts and new pictures. Their place in buttons_ is their
 * id, so the order in which they are added matters.
 */
#include "devtools/editor/views/TileSelectors.h"

#include "devtools/editor/LevelCreatorSpriteManager.h"
#include "engine/scene/Instantiate.h"
#include "framework/core/LogManager.h"
#include "framework/widgets/MorvelButton.h"
#include "gameplay/board/TileItem.h"

namespace quillon {

static Image& PictureOn(const Object& button) { return *button.FindChild("Picture")->Get<Image>(); }

// Item ids.

void TileIdSelection::OnCreated() {
  MorvelSubscriber::OnCreated();
  constexpr std::size_t setCount = 8;
  constexpr float widthOfFirst = 375;  // it has one button more
  const std::vector<SpriteRef>& pictures = *LevelCreatorSpriteManager::idSprites;
  // With 24 pictures there are 3 panels and 25 buttons, as the first panel also holds id 0.
  for (std::size_t set = 0; set < pictures.size() / setCount; set++) {
    Object& panel = Instantiate(*idSet, idSetsContainer.Get());
    panel.GetInChildren<Text>()->SetContent(JoinText("Set ", set + 1));
    Object& container = *panel.FindChild("ButtonContainer");
    if (set == 0) {
      panel.Place().SetSize({widthOfFirst, panel.Place().Size().y});
      AddButton(container, LevelCreatorSpriteManager::Instance()->defaultTileImage);
    }
    // Id 0 has taken the first place, so each id is one more than its picture's index: set 1 with
    // i = 2 gives picture 10 and id 11.
    for (std::size_t i = 0; i < setCount; i++) AddButton(container, pictures[set * setCount + i]);
  }
  OnEvent(SceneLevelCreatorEvents::ResetLevelCreator{});
}

void TileIdSelection::AddButton(Object& container, const SpriteRef& picture) {
  const auto id = std::int32_t(buttons_.size());
  Object& button = Instantiate(*buttonTemplate, &container);
  button.SetName(JoinText("Id", id));
  PictureOn(button).Sprite = picture;
  button.Get<MorvelButton>()->ClickAction.Add(
      [id] { EventBus<SceneLevelCreatorEvents::ClickActionSetTileId>::Raise({id}); });
  buttons_.push_back(button);
}

void TileIdSelection::OnEnabled() {
  MorvelSubscriber::OnEnabled();
  // Raised at the first enabling, and once more at the next enabling after a reset has cleared the
  // flag.
  if (!std::exchange(initialized_, true)) EventBus<SceneLevelCreatorEvents::TileIdViewInitialized>::Raise({});
}

void TileIdSelection::OnEvent(SceneLevelCreatorEvents::ResetLevelCreator) {
  initialized_ = false;
  OnEvent(SceneLevelCreatorEvents::RefreshTileIdView{});
}

void TileIdSelection::OnEvent(SceneLevelCreatorEvents::RefreshTileIdView e) {
  std::vector<std::int32_t> counts(std::max(LevelCreatorSpriteManager::idSprites->size() + 1, buttons_.size()));
  for (const Ref<TileItem>& tile : e.Tiles ? *e.Tiles : TileList()) {
    // A negative id turns into a huge number in the cast, so the one comparison keeps out both
    // ends.
    if (tile->TileItemData && std::size_t(tile->ItemId()) < counts.size()) counts[std::size_t(tile->ItemId())]++;
  }
  for (std::size_t id = 0; id < buttons_.size(); id++) {
    buttons_[id]->GetInChildren<Text>()->SetContent(std::to_string(counts[id]));
  }
  // Starts after id 0, which is no face. Tiles with ids 0, 3, 3 and 7 give "Total: 2".
  const auto used = std::count_if(counts.begin() + 1, counts.end(), [](std::int32_t count) { return count > 0; });
  TotalIdCountText->SetContent(JoinText("Total: ", used));
}

void TileIdSelection::OnEvent(SceneLevelCreatorEvents::ChangeSelectionButtons) {
  const std::vector<SpriteRef>& pictures = *LevelCreatorSpriteManager::idSprites;
  for (std::size_t id = 1; id < buttons_.size() && id <= pictures.size(); id++) {
    PictureOn(*buttons_[id]).Sprite = pictures[id - 1];
  }
}

// Kinds.

void TileTypeSelection::OnStarted() {
  const LevelCreatorSpriteManager& pictures = *LevelCreatorSpriteManager::Instance();
  for (const TileType type : EnumValues<TileType>()) {
    LogManager::Log(EnumName(type));
    Object& button = Instantiate(*buttonTemplate, buttonContainer.Get());
    // The kind is renamed by its number alone, so CustomTileType must keep the order of TileType.
    // A new kind needs its entry at the same place in both, and in obstacleSprites.
    button.SetName(std::string(EnumName(CustomTileType(type))));
    button.GetInChildren<Text>()->SetContent(button.Name());
    const SpriteRef& picture = pictures.obstacleSprites[std::size_t(type)];
    PictureOn(button).Sprite = picture ? picture : pictures.defaultTileImage;
    button.Get<MorvelButton>()->ClickAction.Add(
        [type] { EventBus<SceneLevelCreatorEvents::ClickActionSetTileType>::Raise({type}); });
  }
}

}  // namespace quillon
