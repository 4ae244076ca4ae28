#pragma once

#include <string>
#include <vector>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "events/GameplayEvents.h"
#include "events/MetaEvents.h"
#include "framework/widgets/GameView.h"

namespace quillon {

/// All that home shows. It brings in its pages one after the other, the main page first, and knows where rewards fly.
class MetaGameView : public GameView,
                     public IEventReceiver<MetaEvents::SetAnimationTransforms>,
                     public IEventReceiver<GameplayEvents::LevelWinStarAnimationFinished>,
                     public IEventReceiver<MetaEvents::SetMainSceneType> {
 public:
  static inline ClassState<bool> MainPageInitialized;

  std::vector<std::string> PageAssetReferences;  ///< layouts, in the order in which they are loaded
  std::vector<Ref<Object>> MetaPageParentList;   ///< where each of them goes
  Ref<Object> MetaLifeTarget;
  Ref<Object> MetaStarTarget;
  Ref<Object> MetaPlayButtonTarget;
  Ref<Object> MetaStarIconTarget;
  // No layout fills these two.
  std::vector<Ref<Object>> MainSceneObjects;
  std::vector<Ref<Object>> EditSceneObjects;

  using Members =
      Fields<GameView::Members, Field<&MetaGameView::PageAssetReferences>, Field<&MetaGameView::MetaPageParentList>,
             Field<&MetaGameView::MetaLifeTarget>, Field<&MetaGameView::MetaStarTarget>,
             Field<&MetaGameView::MetaPlayButtonTarget>, Field<&MetaGameView::MetaStarIconTarget>,
             Field<&MetaGameView::MainSceneObjects>, Field<&MetaGameView::EditSceneObjects>>;

  /// Once the main page is there. Input stays blocked until the character is too.
  void Initialize() override;
  /// The top bar makes way for a make-over.
  void SetCharacterAnimationUI(bool enable) { TopUI->SetActive(enable); }

  void OnStarted() override;

 private:
  void OnEvent(MetaEvents::SetAnimationTransforms e) override;
  void OnEvent(GameplayEvents::LevelWinStarAnimationFinished) override { levelWinAnimationEnded_ = true; }
  void OnEvent(MetaEvents::SetMainSceneType e) override;

  Task<> InitializePages();
  /// False if there is no such page.
  Task<bool> LoadPage(std::size_t index);

  std::vector<Ref<Object>> pageContents_;
  bool levelWinAnimationEnded_ = false;
};

}  // namespace quillon
