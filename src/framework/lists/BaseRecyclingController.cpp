/*
 * Supplies a recycling list with rows and their data. The bank holds the models, kinds_ holds a
 * template and its idle rows for each kind, and the list reaches both through the RowSource
 * methods. A row goes from idle or new to GetObject, gets its model in ProvideData, and comes back
 * through ReturnObject. Begin has to run first, since it fills kinds_ and makes this the list's
 * source.
 */
#include "framework/lists/BaseRecyclingController.h"

#include "engine/scene/Instantiate.h"

namespace quillon {

// A row must carry a BaseRecycleScrollItem, since a reference to it is handed out.
static BaseRecycleScrollItem& ItemOf(const Object& row) { return *Ref(row.Get<BaseRecycleScrollItem>()); }

// Its data.

void BaseRecyclingController::Begin(LoopListBank bank) {
  // Rows know what all of them share since they were made, so old ones are of no use.
  LoopListBase->Clear();
  // The list is cleared before this, so that rows it gives back through ReturnObject still find
  // their kind and are destroyed here with the other idle ones.
  for (const RowKind& kind : kinds_) {
    for (const Ref<Object>& row : kind.Idle) {
      if (row) row->Destroy();
    }
  }
  for (const auto& [index, row] : std::exchange(forced_, {})) {
    if (row) row->Destroy();
  }

  kinds_.clear();
  for (const Ref<Object>& row : AllTemplates()) kinds_.push_back({row, {}, {}});
  bank_ = std::move(bank);
  LoopListBase->Source = this;
}

void BaseRecyclingController::Initialize(RecycleScrollModels contentData,
                                         std::shared_ptr<IParentRecycleScrollModel> parentData) {
  Begin(LoopListBank({LoopListData(std::move(contentData), std::move(parentData))}));
  // Begin leaves the sizes at zero. InitializeEmpty doesn't measure the templates, so after it
  // GetItemSize gives zero unless a derived class sets a size.
  for (RowKind& kind : kinds_) kind.Size = PreferredSizeOf(*kind.Template);
  RefreshTotalCount();
  RefillCells();
}

void BaseRecyclingController::InitializeEmpty() { Begin({}); }

void BaseRecyclingController::AddContentData(RecycleScrollModels contentData,
                                             std::shared_ptr<IParentRecycleScrollModel> parentData) {
  bank_.AddContentData({std::move(contentData), std::move(parentData)});
}

void BaseRecyclingController::SetContentData(int dataIndex, RecycleScrollModels contentData) {
  bank_.SetContentData(dataIndex, std::move(contentData));
}

void BaseRecyclingController::SetContentModel(int dataIndex, int index, std::shared_ptr<BaseRecycleScrollModel> model) {
  if (LoopListData* list = bank_.GetContentData(dataIndex)) list->SetContentModel(index, std::move(model));
}

void BaseRecyclingController::SetCurrentDataContentModel(int index, std::shared_ptr<BaseRecycleScrollModel> model) {
  bank_.SetContentModel(index, std::move(model));
}

std::shared_ptr<BaseRecycleScrollModel> BaseRecyclingController::GetContentModel(int dataIndex, int index) const {
  const LoopListData* list = bank_.GetContentData(dataIndex);
  return list ? list->GetContentModel(index) : nullptr;
}

void BaseRecyclingController::ChangeData(int index) {
  bank_.SwapContentData(index);
  RefreshTotalCount();
}

void BaseRecyclingController::RefreshTotalCount() { LoopListBase->TotalCount = bank_.GetCurrentDataLength(); }

// Showing and hiding.

void BaseRecyclingController::Open() {
  // The count is read again below, so a change of data made while the list was closed needs no
  // RefreshTotalCount of its own.
  if (!LoopListBase) return;
  LoopListBase->SetEnabled(true);
  LoopListBase->TotalCount = std::max(0, bank_.GetCurrentDataLength());
  RefreshCells();
}

void BaseRecyclingController::Close() {
  // The bank and the idle rows are kept, so Open can show the list again without Initialize.
  LoopListBase->Clear();
  LoopListBase->SetEnabled(false);
}

void BaseRecyclingController::OnEvent(CoreEvents::InputStateChange e) {
  // This and LockScroll write the same flag, so the later event decides. With IgnoreScroll set,
  // the flag stays as it was.
  if (LoopListBase && !e.IgnoreScroll) LoopListBase->IsLocked = e.Block;
}

void BaseRecyclingController::OnEvent(CoreEvents::LockScroll e) {
  if (LoopListBase) LoopListBase->IsLocked = e.Lock;
}

// Rows.

Object& BaseRecyclingController::TakeIdleOrNew(RowKind& kind) {
  if (!kind.Idle.empty()) {
    Ref<Object> row = kind.Idle.back();
    kind.Idle.pop_back();
    return *row;
  }
  // It begins within the list, so that canvases on it don't take themselves for outermost ones, and fill the view.
  Object& row = Instantiate(*kind.Template, &Owner());
  BaseRecycleScrollItem& item = ItemOf(row);
  // The number is the kind's place in kinds_, so `kind` must be an element of it: the third kind
  // gives 2, and ReturnObject later puts the row back into kinds_.at(2). Reordering kinds_ while
  // rows exist would mix up their templates.
  item.UIModelObjectIndex = std::int32_t(&kind - kinds_.data());
  item.Initialize(*this, bank_.GetParentContentModel());
  return row;
}

Object* BaseRecyclingController::GetObject(int index) {
  RowKind* kind = KindOf(index);
  if (!kind) return nullptr;
  // A row prepared for this index goes first. Once popped it is an ordinary row, and joins the
  // idle ones when it is returned.
  Object* row = PopForcedObject(index);
  if (!row) row = &TakeIdleOrNew(*kind);
  row->SetActive(true);
  return row;
}

void BaseRecyclingController::ReturnObject(Object& row) {
  BaseRecycleScrollItem& item = ItemOf(row);
  // Hidden first, so OnScrollReturn runs on an inactive row.
  row.SetActive(false);
  item.OnScrollReturn();
  // Idle rows must not stay among the content's children, because GetCell finds a row by its place
  // there.
  row.SetParent(&Owner());
  kinds_.at(std::size_t(item.UIModelObjectIndex)).Idle.push_back(row);
}

void BaseRecyclingController::ProvideData(Object& row, int index) {
  // Without a model the row isn't told anything and keeps what it showed before.
  if (auto model = bank_.GetContentModel(index)) ItemOf(row).OnScrollRecycle(index, std::move(model));
}

Vec2 BaseRecyclingController::GetItemSize(int index) {
  RowKind* kind = KindOf(index);
  return kind ? kind->Size : Vec2{};
}

Vec2 BaseRecyclingController::GetItemsSizeUntil(int index) {
  // The index is held between 0 and the number of rows: with 5 rows of one kind, each 100 high,
  // index 7 gives 500 and index -1 gives 0.
  const int count = std::max(0, std::min(bank_.GetCurrentDataLength(), index));
  // It is asked in every frame, and with rows of one kind needn't walk the list.
  if (kinds_.size() == 1) return {0, float(count) * kinds_.front().Size.y};
  float height = 0;
  for (int i = 0; i < count; ++i) height += GetItemSize(i).y;
  return {0, height};
}

void BaseRecyclingController::AddForceRecycleItem(int index) {
  RowKind* kind = bank_.GetContentModel(index) ? KindOf(index) : nullptr;
  // A row is prepared once for each index; asking again keeps the first. It gets no data here,
  // only its Initialize when it is new.
  if (!kind || forced_.contains(index)) return;
  Object& row = TakeIdleOrNew(*kind);
  row.SetActive(false);
  row.SetParent(&Owner());
  forced_[index] = row;
}

Object* BaseRecyclingController::GetForcedObject(int index) const {
  auto found = forced_.find(index);
  return found == forced_.end() ? nullptr : found->second.Get();
}

Object* BaseRecyclingController::PopForcedObject(int index) {
  Object* row = GetForcedObject(index);
  forced_.erase(index);
  return row;
}

// What is seen.

Object* BaseRecyclingController::GetCell(int index) const {
  // The content's children begin with the first visible row: if that is row 10, row 12 is child 2.
  // The list may hold fewer children than its indices suggest, hence the check against their
  // count.
  int place = index - GetFirstScrollIndex();
  return IsVisible(index) && place < GetChildCount() ? content()->Children()[std::size_t(place)] : nullptr;
}

float BaseRecyclingController::GetScrollVelocity() const {
  return LoopListBase->IsVertical ? LoopListBase->Velocity.y : LoopListBase->Velocity.x;
}

}  // namespace quillon
