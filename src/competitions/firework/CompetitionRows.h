#pragma once
#include <cstdint>
#include <memory>
#include <vector>

#include "competitions/firework/CompetitionUserModel.h"
#include "engine/ui/Image.h"
#include "engine/ui/Text.h"
#include "features/chests/StreakChestDisplay.h"
#include "framework/lists/BaseRecycleScrollItem.h"
#include "framework/lists/RecyclingControllers.h"
#include "home/icons/AvatarUI.h"

// The standings of a competition: their rows, and two kinds of lists for them.
namespace quillon {

class ScrollableListController;
struct FireworkRainAssetHolder;

/// The pictures from which the rows of a list pick theirs. An index without a picture gets none.
class CompetitionSpriteProvider : public Component {
 public:
  using Sprites = std::vector<SpriteRef>;
  Sprites BoardSprites, ChestSprites, RankSprites;
  SpriteRef CurrencySprite;
  using Self = CompetitionSpriteProvider;
  using Members = Fields<Field<&Self::BoardSprites>, Field<&Self::ChestSprites>, Field<&Self::RankSprites>,
                         Field<&Self::CurrencySprite>>;

  void Initialize(Sprites boards, Sprites chests, Sprites ranks, SpriteRef currency);
  SpriteRef GetBoardSprite(std::int32_t index) const { return At(BoardSprites, index); }
  SpriteRef GetChestSprite(std::int32_t index) const { return At(ChestSprites, index); }
  SpriteRef GetRankSprite(std::int32_t index) const { return At(RankSprites, index); }
  SpriteRef GetCurrencySprite() const { return CurrencySprite; }

 private:
  static SpriteRef At(const Sprites& sprites, std::int32_t index) {
    return std::size_t(index) < sprites.size() ? sprites[std::size_t(index)] : SpriteRef();
  }
};

/// A competitor's place, picture, name and score. A place that wins has a chest, which tells what it holds.
class CompetitionUserItem : public BaseRecycleScrollItem {
 public:
  Ref<Image> BackgroundImage;
  Ref<Text> CurrencyText, UserNameText, RankText;
  Ref<Image> RankImage, CurrencyImage, ChestImage;
  Ref<quillon::AvatarUI> AvatarUI;
  Ref<StreakChestDisplay> ChestDisplay;
  std::string OwnStyle, OthersStyle;  ///< of name and rank
  using Self = CompetitionUserItem;
  using Members =
      Fields<Field<&Self::BackgroundImage>, Field<&Self::CurrencyText>, Field<&Self::UserNameText>,
             Field<&Self::RankText>, Field<&Self::RankImage>, Field<&Self::CurrencyImage>, Field<&Self::ChestImage>,
             Field<&Self::AvatarUI>, Field<&Self::ChestDisplay>, Field<&Self::OwnStyle>, Field<&Self::OthersStyle>>;

  void Initialize(const CompetitionUserModel& model, CompetitionSpriteProvider& provider);
  void SetSpriteProvider(CompetitionSpriteProvider& provider) { spriteProvider_ = provider; }
  void UpdateUI(const CompetitionUserModel& model);
  void SetVisible(bool isVisible);

  void ClickActionChest();
  using Actions = Methods<Method<&CompetitionUserItem::ClickActionChest>>;

  // In a list that scrolls.
  void Initialize(quillon::BaseRecyclingController& controller,
                  std::shared_ptr<IParentRecycleScrollModel> parentData) override;
  void OnScrollRecycle(int index, std::shared_ptr<BaseRecycleScrollModel> model) override;
  void OnScrollReturn() override;

 private:
  Ref<CompetitionSpriteProvider> spriteProvider_;
  Ref<ScrollableListController> parentController_;
  bool isVisible_ = true;
  bool isSelf_ = false;
  bool hasReward_ = false;
};

/// Standings of a few, all in sight. Those for whom it has no row aren't shown.
class FireworkRainCompetitionList : public Component {
 public:
  std::vector<Ref<CompetitionUserItem>> CompetitionList;
  Ref<CompetitionSpriteProvider> SpriteProvider;
  using Members =
      Fields<Field<&FireworkRainCompetitionList::CompetitionList>, Field<&FireworkRainCompetitionList::SpriteProvider>>;

  void Initialize(const std::vector<CompetitionUserModel>& models, const FireworkRainAssetHolder& skin);
};

/// What the rows of a list that scrolls know of it.
struct ParenScrollableCompetitionList : IParentRecycleScrollModel {
  Ref<quillon::ScrollableListController> ScrollableListController;
};

/// Standings of any length. The player's own row waits at the lower edge until the list has come to it. Nothing in this
/// game shows one: its competitions fit into a `FireworkRainCompetitionList`.
class ScrollableListController : public Component {
 public:
  Ref<quillon::SingleRecyclingController> SingleRecyclingController;
  Ref<CompetitionUserItem> LeaderBoardSelf;
  Ref<quillon::CompetitionSpriteProvider> CompetitionSpriteProvider;
  using Self = ScrollableListController;
  using Members = Fields<Field<&Self::SingleRecyclingController>, Field<&Self::LeaderBoardSelf>,
                         Field<&Self::CompetitionSpriteProvider>>;

  void Initialize(const std::vector<CompetitionUserModel>& players);
  /// 0 if he isn't among them.
  std::int32_t GetSelfRank() const { return selfModel_ ? selfModel_->rank : 0; }
  /// The row that shows him now, or none.
  void UpdateSelfItem(Ref<CompetitionUserItem> row) { selfInList_ = row; }

  void OnStep() override { LeaderBoardSelf->Owner().SetActive(IsOwnRowAhead()); }

 private:
  bool IsOwnRowAhead() const;

  Ref<CompetitionUserItem> selfInList_;
  std::optional<CompetitionUserModel> selfModel_;
  std::int32_t numItems_ = 50;
};

}  // namespace quillon
