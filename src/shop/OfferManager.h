#pragma once
#include "framework/core/MorvelSubscriber.h"

namespace quillon {

/// The special offers of the scene. There are none yet.
class OfferManager : public MorvelSubscriber {};

}  // namespace quillon
