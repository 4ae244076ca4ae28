/*
 * Ties the dropdown's entries to locales by position, so Locales must follow the order of the
 * entries.
 */
#include "devtools/gallery/LanguageList.h"

#include "engine/Run.h"
#include "engine/scene/Object.h"
#include "engine/system/StringTables.h"
#include "engine/ui/Dropdown.h"

namespace quillon {

void LanguageList::OnCreated() {
  StringTables& tables = Run::Current().StringTables();
  Dropdown& list = *Owner().Get<Dropdown>();
  // Without notice, as this locale is already the selected one.
  list.SetWithoutNotice(int(std::ranges::find(Locales, tables.Locale()) - Locales.begin()));
  list.Changed.Add([this, &tables](int index) { tables.Select(Locales.at(std::size_t(index))); }, this);
}

}  // namespace quillon
