#pragma once

namespace quillon {

/// Enters the components of this folder, so that designers' files can name them.
void RegisterConfigComponents();

}  // namespace quillon
