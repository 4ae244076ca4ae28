/*
 * Gives checked access to several lists of rows and to the current one. Has checks row numbers and
 * the const GetContentData checks list numbers; the other functions rely on these two.
 */
#include "framework/lists/LoopListBank.h"

namespace quillon {

std::shared_ptr<BaseRecycleScrollModel> LoopListData::GetContentModel(int index) const {
  return Has(index) ? (*contentData_)[std::size_t(index)] : nullptr;
}

void LoopListData::SetContentModel(int index, std::shared_ptr<BaseRecycleScrollModel> model) {
  // This writes into the shared vector, so its other holders see the new row too.
  if (Has(index)) (*contentData_)[std::size_t(index)] = std::move(model);
}

const LoopListData* LoopListBank::GetContentData(int dataIndex) const {
  // The pointer goes into lists_, so it must not be kept across AddContentData, which can move the
  // elements.
  return dataIndex >= 0 && dataIndex < int(lists_.size()) ? &lists_[std::size_t(dataIndex)] : nullptr;
}

LoopListData* LoopListBank::GetContentData(int dataIndex) {
  return const_cast<LoopListData*>(std::as_const(*this).GetContentData(dataIndex));
}

void LoopListBank::SetContentData(int dataIndex, RecycleScrollModels newData) {
  // Only the rows are replaced; the parent data of that list stays.
  if (LoopListData* list = GetContentData(dataIndex)) list->SetContentData(std::move(newData));
}

void LoopListBank::SwapContentData(int dataIndex) {
  // A number without a list leaves the former one current.
  if (GetContentData(dataIndex)) current_ = dataIndex;
}

std::shared_ptr<BaseRecycleScrollModel> LoopListBank::GetContentModel(int index) const {
  const LoopListData* list = GetContentData(current_);
  return list ? list->GetContentModel(index) : nullptr;
}

void LoopListBank::SetContentModel(int index, std::shared_ptr<BaseRecycleScrollModel> model) {
  if (LoopListData* list = GetContentData(current_)) list->SetContentModel(index, std::move(model));
}

std::shared_ptr<IParentRecycleScrollModel> LoopListBank::GetParentContentModel() const {
  const LoopListData* list = GetContentData(current_);
  return list ? list->GetParentDataModel() : nullptr;
}

int LoopListBank::GetCurrentDataLength() const {
  const LoopListData* list = GetContentData(current_);
  // Without a current list this is -1, as for a list without rows data; an empty vector gives 0.
  return list ? list->GetLength() : -1;
}

}  // namespace quillon
