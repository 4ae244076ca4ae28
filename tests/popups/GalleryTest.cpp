/*
 * Runs the gallery scene without a window, once per language, and opens every popup layout through
 * its button in the list. Each must become active, show no cut text and log no error before it is
 * dismissed for the next one.
 */
#include <gtest/gtest.h>

#include "devtools/gallery/GalleryPopups.h"
#include "engine/Run.h"
#include "engine/core/Log.h"
#include "framework/widgets/MorvelButton.h"
#include "outside/MakersServers.h"
#include "playtest/Sight.h"
#include "program/GameStart.h"
#include "program/ProgramOptions.h"

namespace quillon {
namespace {

/// Once in each language.
using Gallery = testing::TestWithParam<std::string>;

TEST_P(Gallery, EveryPopupHasAButtonSetsItselfUpAndFitsItsTexts) {
  ProgramOptions options;
  options.Headless = true;
  options.Scene = "gallery";
  options.Language = GetParam();
  const RunSurroundings surroundings = Surround(options);
  ASSERT_TRUE(surroundings.Data.empty()) << "samples would change the player's game";
  MakersServers servers(surroundings);
  quillon::Run run(surroundings);
  StartGame(servers, options.Scene);
  // Steps of a thirtieth of a second: 60 frames are two seconds, 15 are half a second.
  const auto play = [&](int frames) {
    while (frames-- > 0) run.Step(1.0 / 30);
  };
  play(60);

  auto& gallery = dynamic_cast<GalleryPopups&>(*PopupManager::Instance());
  ASSERT_TRUE(gallery.List->FindChild("LifePopup"));
  for (const std::string& name : GalleryPopups::PopupLayouts()) {
    // A fresh capture for each popup, so that an error is reported under the right name.
    LogCapture log;
    gallery.List->FindChild(name)->Get<MorvelButton>()->ClickAction();
    play(15);
    EXPECT_TRUE(PopupManager::IsAnyPopupActive()) << name;
    for (const Sight::Writing& text : Sight::Writings()) EXPECT_FALSE(text.IsCut) << name << ": " << text.Words;
    // Goes through a copy, since dismissing may change the list of active popups.
    for (const Ref<BasePopup>& popup : std::vector(gallery.ActivePopups()))
      EventBus<CommonEvents::DismissBasePopup>::Raise({.Popup = popup});
    play(2);
    EXPECT_EQ(log.Errors(), std::vector<std::string>()) << name;
  }
}

INSTANTIATE_TEST_SUITE_P(Languages, Gallery, testing::Values("en", "ko", "ja"));

}  // namespace
}  // namespace quillon
