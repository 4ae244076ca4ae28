#pragma once

namespace quillon {

struct LocalizationEvents {
  /// All texts are those of another language now.
  struct LocaleLanguageChanged {};
};

}  // namespace quillon
