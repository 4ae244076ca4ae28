#pragma once
#include <functional>
#include <optional>
#include <vector>

#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/tween/Tween.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

class GameplayScene;
class SkeletonView;
class TileGenerator;
class TileItem;
enum class GameplayBoosterType : std::int32_t;

/// What boosters do to the board. The scene has decided by then that one may be used, and has taken it from the stock.
class GameplayBoosterMethods : public MorvelSubscriber {
 public:
  using TileList = std::vector<Ref<TileItem>>;
  struct RetrievedHintTileData {
    TileList Matches;            ///< the tiles that are missing
    Ref<TileItem> SelectedTile;  ///< the one that they join, in the tray or on the board
  };

  Ref<SkeletonView> ActiveAnimation;  ///< what plays over the board meanwhile; the game's own boosters have none
  using Members = Fields<Field<&GameplayBoosterMethods::ActiveAnimation>>;

  /// While a booster moves tiles, and one frame longer.
  static inline ClassState<bool> BoosterAnimating;

  void Initialize(Ref<GameplayScene> scene, Ref<TileGenerator> generator);
  /// Another board begins: what is still going on ends.
  void Reset();

  /// The tiles of the board that may complete a triple. A pair in the tray is completed before a single tile there, and
  /// that before a triple is begun on the board.
  std::optional<RetrievedHintTileData> GetHintTiles() const;

  // Each begins in the next frame, and ends with `SetBoosterAnimationSorting`. The player can't do anything meanwhile.
  void UndoAnimate();
  void RevertAnimate();
  void HintAnimate(const RetrievedHintTileData& hint);
  void ShuffleAnimate();
  /// Called once, when the shuffle or the hint that runs has given input back. The extra one only after a hint.
  void SetCallback(std::function<void()> action) { callback_ = std::move(action); }
  /// Nothing in this game calls it.
  void SetExtraCallback(std::function<void()> action) { extraCallback_ = std::move(action); }

  /// `ActiveAnimation` takes as much of its own size as the board does of the largest one.
  void SetAnimationSize(float ratio);
  /// Of what it plays; −1 for nothing. Only tests call it, and the next.
  int GetLastFrame() const;
  /// In seconds; 0 when it plays nothing.
  static float GetAnimationDuration(SkeletonView& animation);

  /// Gives the last five tiles of the tray back to the board, which is then shuffled.
  void PlayOn();

 private:
  using Action = std::function<TileList()>;  ///< answers the tiles that it has moved

  Task<> Animate(GameplayBoosterType type, Action action);
  Task<> ReturnAndShuffle();
  TileList Undo();
  TileList Revert3Tiles();
  /// Gives so many tiles back to the board, one after the other, from the right end of the tray.
  TileList ReturnLastTiles(std::size_t count);
  static Task<> HaveLanded(TileList tiles);
  TileList FindAvailableUncollectedTiles() const;
  TileList CollectHintTiles(const RetrievedHintTileData& hint);
  TileList ShuffleTiles(float delay);
  Tween ReturnToBoard(TileItem& tile, std::int32_t sortingOrder);
  bool IsCovered(const TileItem& tile, const TileList& board) const;
  void SendBoosterUsabilityEvent() const;

  Ref<GameplayScene> gameplayScene_;
  Ref<TileGenerator> tileGenerator_;
  TokenSource board_;
  std::function<void()> callback_, extraCallback_;
  std::optional<Vec3> animationScale_;  ///< as the layout has it
};

extern template const ComponentType& ComponentType::Of<GameplayBoosterMethods>();

}  // namespace quillon
