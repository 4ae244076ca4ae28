#pragma once
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The background of home. It is empty yet.
class BackgroundUI : public MorvelSubscriber {};

}  // namespace quillon
