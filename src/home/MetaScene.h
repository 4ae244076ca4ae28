#pragma once
#include "data/assets/MetaEditSetting.h"
#include "engine/core/ClassState.h"
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

struct MetaData;

/// Whether home is still on its way in.
enum class MetaState : std::int32_t { Pending, Intro };

/// Home. Nobody lives there yet, so nobody has to be waited for.
class MetaScene : public MorvelSubscriber {
 public:
  static inline ClassState<bool> IsCharacterInitialized{true};
  /// Before that, its pages can't be turned.
  static inline ClassState<bool> ArePagesInitialized{true};
  static inline ClassState<MetaState> CurrentState;
  static inline ClassState<std::shared_ptr<MetaData>> InitializedMetaData;
  /// The room that is made over.
  static inline ClassState<MetaEditType> CurrentEditType{MetaEditType::Main};
};

}  // namespace quillon
