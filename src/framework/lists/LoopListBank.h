#pragma once
#include <cstdint>
#include <memory>
#include <vector>

namespace quillon {

/// What one row of a list shows. Each list derives its own kind.
struct BaseRecycleScrollModel {
  virtual ~BaseRecycleScrollModel() = default;

  std::int32_t UIModelObjectIndex = 0;  ///< which of the list's templates draws it
};

/// What all rows of a list share, like the screen that they stand on.
struct IParentRecycleScrollModel {
  virtual ~IParentRecycleScrollModel() = default;
};

/// The rows of a list, in order. The screen that made them goes on using the same ones.
using RecycleScrollModels = std::shared_ptr<std::vector<std::shared_ptr<BaseRecycleScrollModel>>>;

/// All that one list has to show.
class LoopListData {
 public:
  LoopListData(RecycleScrollModels contentData = nullptr,
               std::shared_ptr<IParentRecycleScrollModel> parentData = nullptr)
      : contentData_(std::move(contentData)), parentData_(std::move(parentData)) {}

  /// None outside the list.
  std::shared_ptr<BaseRecycleScrollModel> GetContentModel(int index) const;
  void SetContentModel(int index, std::shared_ptr<BaseRecycleScrollModel> model);
  void SetContentData(RecycleScrollModels newData) { contentData_ = std::move(newData); }
  const std::shared_ptr<IParentRecycleScrollModel>& GetParentDataModel() const { return parentData_; }
  /// -1 as long as there are no rows, not even an empty list of them.
  int GetLength() const { return contentData_ ? int(contentData_->size()) : -1; }

 private:
  bool Has(int index) const { return index >= 0 && index < GetLength(); }

  RecycleScrollModels contentData_;
  std::shared_ptr<IParentRecycleScrollModel> parentData_;
};

/// The lists of a screen with tabs, side by side. One of them is current: it is the one that can be seen. Reading what
/// isn't there gives none, and writing it does nothing.
class LoopListBank {
 public:
  LoopListBank() = default;
  explicit LoopListBank(std::vector<LoopListData> lists) : lists_(std::move(lists)) {}

  void AddContentData(LoopListData list) { lists_.push_back(std::move(list)); }
  void SetContentData(int dataIndex, RecycleScrollModels newData);
  const LoopListData* GetContentData(int dataIndex) const;
  LoopListData* GetContentData(int dataIndex);
  void SwapContentData(int dataIndex);

  // The current list: the first, until another takes its place.
  std::shared_ptr<BaseRecycleScrollModel> GetContentModel(int index) const;
  void SetContentModel(int index, std::shared_ptr<BaseRecycleScrollModel> model);
  std::shared_ptr<IParentRecycleScrollModel> GetParentContentModel() const;
  int GetCurrentDataLength() const;

 private:
  std::vector<LoopListData> lists_;
  int current_ = 0;
};

}  // namespace quillon
