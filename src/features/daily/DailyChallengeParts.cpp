/*
 * Draws the pieces of the daily challenge calendar: day cells, chests, the reward tag and the
 * frame. The pieces decide nothing about the calendar; whoever owns them passes in a finished
 * state, and they set their texts, pictures and visibility from it. A tapped day cell answers with
 * an event instead of calling its owner. The frame and the tag take their pictures once, on
 * creation, from asset holders that may not be there yet.
 */
#include "features/daily/DailyChallengeParts.h"

#include "data/Game.h"
#include "data/assets/CurrencyData.h"
#include "data/assets/MainAssetHolder.h"
#include "engine/scene/Instantiate.h"
#include "engine/tween/Tweens.h"
#include "events/MetaEvents.h"

namespace quillon {

// A day.

void DailyChallengeDay::Initialize(const State& state, const DailyChallengeSpriteProvider& sprites) {
  // Kept for OnDayClicked, which needs the number later. Cells are used again for other months, so
  // each part below is set for both outcomes and nothing of the former day remains.
  state_ = state;
  const bool isShown = state.DayNum > 0;
  DayButton->SetClickAction([this] { OnDayClicked(); }, this);
  DayButton->SetClickableStatus(isShown && !state.IsLocked);
  DayButton->Owner().SetActive(isShown);
  // An empty cell and a completed day both have no number; the completed one shows its token
  // instead.
  DayText->SetContent(isShown && !state.Completed ? std::to_string(state.DayNum) : "");
  DayText->SetColor({1, 1, 1, state.IsLocked ? 0.6f : 1});
  DayImage->Sprite = sprites.TokenSprite;
  DayImage->Owner().SetActive(isShown && state.Completed);
  SelectImage->Sprite = state.IsCurrent ? sprites.CurrentDaySprite : sprites.PreviousDaySprite;
  SelectImage->Owner().SetActive(state.IsSelected);
}

// The event carries only the number of the day. The receiver has to add the month it is showing.
void DailyChallengeDay::OnDayClicked() { EventBus<MetaEvents::DailyChallengeDaySelected>::Raise({state_.DayNum}); }

Tween DailyChallengeDay::AnimateToken() {
  DayText->SetContent("");
  SelectImage->Owner().SetActive(false);
  DayImage->Owner().SetActive(true);
  // Starts from nothing, so that the token isn't seen at full size during the delay. The tween
  // ends after 0.7 seconds and overshoots full size shortly before.
  DayImage->Place().SetLocalScale(0);
  return Tweens::Scale(DayImage->Owner(), 1, 0.6f).Delay(0.1f).Ease(Ease::OutBack);
}

void DailyChallengeDay::AddParticle(const Object& effect) { Instantiate(effect, &Owner(), Place().Position()); }

// A chest.

void DailyChallengeChest::Initialize(const VeskRewardChestConfig& chest, const State& state) {
  RewardChest->Initialize(chest, state.BubblePlace);
  TickImage->Owner().SetActive(state.Completed);
  DayText->SetContent(std::to_string(state.Day));
}

// The tag.

void DailyChallengeTag::OnCreated() {
  if (const auto home = MainAssetHolder::GetMetaAssetHolder()) Tag->Sprite = home->DailyChallengeTag;
}

void DailyChallengeTag::Initialize(const std::vector<FeatureCurrencyModel>& currencies) {
  if (currencies.empty() || currencies.size() > 2) return;
  const bool hasTwo = currencies.size() == 2;
  const auto show = [&](const FeatureCurrencyModel& currency, Object& part, Image& picture, Text& count) {
    part.Place().SetLocalScale(hasTwo ? 1.4f : 1.7f);
    picture.Sprite = PlayedGame().CurrencyData->GetCurrencySprite(currency.Type);
    count.SetContent(JoinText(currency.Quantity, "x"));
  };
  show(currencies[0], *Reward1Parent, *Reward1Image, *Reward1Count);
  // Also switches the second part off, in case two currencies were shown before.
  Reward2Parent->SetActive(hasTwo);
  if (hasTwo) show(currencies[1], *Reward2Parent, *Reward2Image, *Reward2Count);
}

// The frame.

Asset<DailyChallengeSpriteProvider> DailyChallengeView::Sprites() {
  const auto popups = MainAssetHolder::GetPopupAssetHolder();
  // Callers have to check for the empty asset.
  return popups ? popups->DailyChallengeSpriteProvider : Asset<DailyChallengeSpriteProvider>();
}

void DailyChallengeView::OnCreated() {
  const Asset<DailyChallengeSpriteProvider> sprites = Sprites();
  if (!sprites) return;
  HeaderImage->Sprite = sprites->HeaderSprite;
  TopImage->Sprite = sprites->TopBackgroundSprite;
  MiddleImage->Sprite = sprites->MiddleBackgroundSprite;
  BottomImage->Sprite = sprites->BottomBackgroundSprite;
  DividerImage->Sprite = sprites->DividerSprite;
  TokenImage->Sprite = sprites->TokenSprite;
  ProgressImage->Sprite = sprites->ProgressInsideSprite;
}

}  // namespace quillon
