#pragma once

namespace quillon {

/// Enters the components of home's frame, its icons and the sets of faces, so that layouts can name them.
void RegisterHomeFrameComponents();

}  // namespace quillon
