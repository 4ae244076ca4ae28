/*
 * Makes the firework competition's types known to the engine: first its asset holder as a kind of
 * the general feature holder, then its popups, icons, rows and lists as components.
 */
#include "competitions/firework/FireworkComponents.h"

#include "competitions/firework/FireworkRainAssetHolder.h"
#include "competitions/firework/FireworkRainIcon.h"
#include "competitions/firework/FireworkRainPopups.h"
#include "competitions/firework/FireworkRainSpot.h"
#include "competitions/firework/FireworkRainSubOffer.h"
#include "engine/scene/ComponentType.h"

namespace quillon {

void RegisterFireworkComponents() {
  AddKinds<FeatureAssetHolder, FireworkRainAssetHolder>();
  // A new component of this competition has to join this list before layouts can name it.
  ComponentType::Register<CompetitionSpriteProvider, CompetitionUserItem, FireworkRainCompetitionList,
                          FireworkRainCompetitionStartedPopup, FireworkRainFinishPopup, FireworkRainIconInner,
                          FireworkRainIconOuter, FireworkRainJoinPopup, FireworkRainMainPopup, FireworkRainSpot,
                          FireworkRainSticker, FireworkRainSubOffer, FireworkRainTimeTeaserPopup, FireworkRainTooltip,
                          ScrollableListController>();
}

}  // namespace quillon
