#pragma once
#include <map>

#include "engine/scene/References.h"
#include "events/CoreEvents.h"
#include "framework/lists/BaseRecycleScrollItem.h"
#include "framework/lists/RecycleScrollerHandler.h"

namespace quillon {

/// Fills a list of any length, of which only the rows exist that can be seen. It keeps the rows' data, makes their
/// objects from templates, and keeps those that have left the view for the next ones.
///
///     list->InitializeEmpty();
///     list->AddContentData(players);            // a tab each; the first is shown
///     list->AddContentData(friends);
///     list->RefreshTotalCount(), list->RefreshCells(), list->Open();
///     …
///     list->ChangeData(1), list->Open(), list->Scroller().ScrollToTop(-1), list->RefreshCells();
class BaseRecyclingController : public MorvelSubscriber,
                                public RowSource,
                                public IEventReceiver<CoreEvents::InputStateChange>,
                                public IEventReceiver<CoreEvents::LockScroll> {
 public:
  Ref<RecyclingScrollView> LoopListBase;
  using Members = Fields<Field<&BaseRecyclingController::LoopListBase>>;

  // Its data, each time from nothing. Rows are as large as their templates, or, if the list begins empty, as they are.
  void Initialize(RecycleScrollModels contentData, std::shared_ptr<IParentRecycleScrollModel> parentData = nullptr);
  void InitializeEmpty();

  // Changes show when the list is refreshed.
  void AddContentData(RecycleScrollModels contentData, std::shared_ptr<IParentRecycleScrollModel> parentData = nullptr);
  void SetContentModel(int dataIndex, int index, std::shared_ptr<BaseRecycleScrollModel> model);
  std::shared_ptr<BaseRecycleScrollModel> GetContentModel(int dataIndex, int index) const;
  void ChangeData(int index);
  void RefreshTotalCount();
  void RefreshCells() { LoopListBase->Refresh(); }
  void RefillCells() { LoopListBase->Refill(); }

  // Showing and hiding.
  void Open();
  void Close();

  // Rows made before they are seen, to be prepared.
  void AddForceRecycleItem(int index);
  Object* GetForcedObject(int index) const;
  /// The list forgets it; none if there was none.
  Object* PopForcedObject(int index);

  // What is seen.
  bool IsVisible(int index) const { return LoopListBase->IsVisible(index); }
  int GetFirstScrollIndex() const { return LoopListBase->FirstVisible(); }
  int GetLastScrollIndex() const { return LoopListBase->LastVisible(); }
  /// The object of a row; none while it isn't seen.
  Object* GetCell(int index) const;
  int GetChildCount() const { return content() ? int(content()->Children().size()) : 0; }
  Object* content() const { return LoopListBase ? LoopListBase->Content.Get() : nullptr; }

  // Moving.
  RecycleScrollerHandler& Scroller() { return scroller_; }

  // Nothing in this game calls these.
  void SetContentData(int dataIndex, RecycleScrollModels contentData);
  void SetCurrentDataContentModel(int index, std::shared_ptr<BaseRecycleScrollModel> model);
  void StopUpdate() { LoopListBase->IsPaused = true; }
  void ContinueUpdate() { LoopListBase->IsPaused = false; }
  void InertiaTurnOffOn() { LoopListBase->HasInertia = true; }
  static void ChangeRunTimeHeight(LayoutElement& layoutElement, float height) {
    layoutElement.PreferredHeight = height;
  }
  static bool IsFirst(int index) { return index == 0; }
  bool IsLast(int index) const { return LoopListBase->TotalCount == index + 1; }
  float GetNormalizedPosition() const { return LoopListBase->GetValue(); }
  void SetNormalizedPosition(float value) { LoopListBase->SetValue(value); }
  float GetScrollVelocity() const;

  // For the list.
  Object* GetObject(int index) override;
  void ReturnObject(Object& row) override;
  void ProvideData(Object& row, int index) override;
  Vec2 GetItemSize(int index) override;
  Vec2 GetItemsSizeUntil(int index) override;

 protected:
  /// One template, and the objects made from it that wait to be seen again.
  struct RowKind {
    Ref<Object> Template;
    std::vector<Ref<Object>> Idle;
    Vec2 Size;
  };
  virtual std::vector<Ref<Object>> AllTemplates() const = 0;
  /// The kind of a row; none for a row that can't be drawn.
  virtual RowKind* KindOf(int index) = 0;

  LoopListBank bank_;
  std::vector<RowKind> kinds_;

 private:
  void OnEvent(CoreEvents::InputStateChange e) override;
  void OnEvent(CoreEvents::LockScroll e) override;
  void Begin(LoopListBank bank);
  Object& TakeIdleOrNew(RowKind& kind);

  std::map<int, Ref<Object>> forced_;  ///< by row
  RecycleScrollerHandler scroller_{*this};
};

}  // namespace quillon
