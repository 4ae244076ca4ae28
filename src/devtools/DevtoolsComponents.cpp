#include "devtools/DevtoolsComponents.h"

#include "devtools/EffectsPage.h"
#include "devtools/GalleryPage.h"
#include "devtools/GalleryPopups.h"
#include "devtools/LanguageList.h"
#include "devtools/LevelBars.h"
#include "devtools/ObstaclePage.h"
#include "devtools/ProgressSample.h"
#include "devtools/RankList.h"
#include "devtools/RewardSamplesPopup.h"
#include "devtools/sleeping/SleepingEventsPopup.h"

namespace quillon {

void RegisterDevtoolsComponents() {
  ComponentType::Register<EffectsPage, GalleryPage, GalleryPopups, LanguageList, LevelBars, ObstaclePage,
                          ProgressSample, RankList, RankRow, RewardSamplesPopup>();
  ComponentType::Register<SleepingEventsPopup>();
}

}  // namespace quillon
