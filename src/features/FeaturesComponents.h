#pragma once

namespace quillon {

/// Enters the components of this folder, so that layouts can name them.
void RegisterFeaturesComponents();

}  // namespace quillon
