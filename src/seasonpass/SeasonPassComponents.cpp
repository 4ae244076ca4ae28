/*
 * Hands the season's component classes to ComponentType::Register in one call per group: shared
 * parts and icon, then the reward track, then the popups with their contents and offers. A new
 * component needs its class in one of these lists and its header among the includes.
 */
#include "seasonpass/SeasonPassComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "seasonpass/SeasonKeeper.h"
#include "seasonpass/icon/SeasonPassButtonInner.h"
#include "seasonpass/icon/SeasonPassButtonOuter.h"
#include "seasonpass/popups/SeasonPassContents.h"
#include "seasonpass/popups/SeasonPassGenericPopup.h"
#include "seasonpass/popups/SeasonPassInfoPopups.h"
#include "seasonpass/popups/SeasonPassSubOffers.h"
#include "seasonpass/track/RewardDialogueItem.h"
#include "seasonpass/track/SeasonPassMainPopupCustom.h"
#include "seasonpass/track/SeasonPassRows.h"

namespace quillon {

void RegisterSeasonPassComponents() {
  // SeasonRewardPicture is declared in SeasonRewards.h, which has to arrive through one of the
  // other headers.
  ComponentType::Register<SeasonKeeper, SeasonPassButtonInner, SeasonPassButtonOuter, SeasonRewardPicture>();
  ComponentType::Register<FirstRawSeasonPass, HeaderCoverController, RewardDialogueItem, SeasonPassBank,
                          SeasonPassFreeClaimableController, SeasonPassMainPopupCustom,
                          SeasonPassPaidClaimableController, SeasonPassPhaseDividerController, SeasonPassPhaseItemUI>();
  // Besides whole popups, this group holds the contents and sub-offers shown within them; each is
  // a class that needs its own entry.
  ComponentType::Register<SeasonPassBonusBankFinishContent, SeasonPassClaimItem, SeasonPassClaimRewardsContent,
                          SeasonPassEligibilityContent, SeasonPassFailSubOffer, SeasonPassFinishContent,
                          SeasonPassGenericPopup, SeasonPassGoldPassPurchaseContent, SeasonPassInfoPopup,
                          SeasonPassLifeSubOffer, SeasonPassPurchaseSuccessPopup, SeasonPassStartContent,
                          SeasonSamplesPopup>();
}

}  // namespace quillon
