/*
 * Puts up the sign once the board of a level under test is initialized, and takes it down at the
 * first step that finds the test or the gameplay over.
 */
#include "devtools/editor/TestSign.h"

#include "app/Localizer.h"
#include "data/Game.h"
#include "data/records/UserEntity.h"
#include "devtools/editor/LevelCreatorScene.h"
#include "framework/core/MorvelBase.h"
#include "gameplay/rules/Faces.h"
#include "gameplay/scene/GameplayScene.h"

namespace quillon {

void TestSign::ClickActionReturn() { LevelCreatorScene::ReturnFromTest(); }

void TestSign::OnStep() {
  if (!LevelCreatorScene::IsTesting() || !MorvelBase::IsGameplay()) Sign->SetActive(false);
}

void TestSign::OnEvent(GameplayEvents::LevelInitialized) {
  if (!LevelCreatorScene::IsTesting()) return;
  std::string words = Localizer::GetLocalizedString("key_test_back");
  const auto difficulty = PlayedGame().UserEntity->GetDynamicDifficultyResult();
  const LevelCreateData& level = **GameplayScene::CurrentLevelData;
  // The faces are counted with the player's difficulty and without it: 12 against 10 gives 2, 8
  // against 10 gives -2. Without a chapter the change is 0, and the sign doesn't mention it.
  const std::int32_t change = difficulty.Chapter ? CountFaces(level, 0, difficulty.Result) - CountFaces(level) : 0;
  if (change != 0) {
    // A negative number brings its own sign; only the plus has to be added.
    const std::string faces = JoinText(change > 0 ? "+" : "", change);
    words += "  ·  " + Localizer::GetLocalizedString("key_test_difficulty", faces);
  }
  Words->SetContent(words);
  Sign->SetActive(true);
}

}  // namespace quillon
