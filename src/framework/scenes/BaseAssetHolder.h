#pragma once

namespace quillon {

/// A set of pictures that designers can exchange as a whole, to give a part of the game another look.
struct BaseAssetHolder {};

}  // namespace quillon
