/*
 * Holds the string table of the player's language and looks texts up in it. At the start and at
 * each change of language the order is the same: the fonts are loaded first, and only then does
 * the new table take its place, so that no text is shown in letters that are still on their way.
 * Look-ups without a table name use the table held here; those with one ask the run's tables.
 */
#include "app/Localizer.h"

#include "config/VeskClient.h"
#include "engine/Run.h"
#include "engine/scene/Scenes.h"
#include "events/LocalizationEvents.h"
#include "framework/core/EventBus.h"
#include "framework/core/LogManager.h"
#include "framework/utils/UtilsDate.h"

namespace quillon {

void Localizer::OnCreated() {
  *instance_ = this;
  LogManager::LogAll("Localizer Awake");
}

void Localizer::OnStarted() { Scenes::Stay(Owner()); }

// The task doesn't wait for the fonts. That the table is in place is told by the callback, which
// may come later.
Task<> Localizer::Initialize(std::function<void(bool)> tableInitCallback) {
  const std::int64_t start = UtilsDate::CurrentMillisecondUtc();
  StringTables& tables = Run::Current().StringTables();
  Table table = tables.Current(DefaultStringTable);
  LoadFonts(
      [this, table, start, tableInitCallback = std::move(tableInitCallback)] {
        *currentStringTable_ = table;
        LogManager::Log("Local table load last: ", UtilsDate::CurrentMillisecondUtc() - start);
        // The table can be used by now, but `Initialized` is set only afterwards, in
        // FinishInitialize.
        if (tableInitCallback) tableInitCallback(true);
        FinishInitialize(table);
      },
      tables.Locale());
  co_return;
}

void Localizer::FinishInitialize(Table table) {
  // The listener can outlive the localizer, so it holds a Ref and returns whether that still
  // points to something.
  Run::Current().StringTables().WhenSelected([self = Ref(this)] {
    if (self) self->OnLocaleChange();
    return bool(self);
  });
  currentLocale_ = table->Locale;
  if (VeskClient::IsTester()) {
    for (const auto& [key, text] : table->Entries) {
      if (text.empty()) LogManager::LogWarning("There is no text for ", key);
    }
  }
  *Initialized = true;
}

void Localizer::LoadFonts(std::function<void()> done, const std::string& locale) {
  // Without a font manager, everything goes on at once with the fonts as they are.
  if (!FontManager) return done();
  FontManager->LoadLanguageFont(
      [self = Ref(this), done = std::move(done)](bool) {
        // The font manager's answer isn't looked at: false only means that the language was
        // already chosen. But `done` uses the localizer, so it is dropped if that has gone.
        if (self) done();
      },
      locale);
}

void Localizer::OnLocaleChange() {
  const StringTables::Table table = Run::Current().StringTables().Current(DefaultStringTable);
  // The font manager calls back for outdated loads too, so the count is needed here. If change 1
  // waits for the Korean font and change 2 goes to English, 2 is done first, and 1 is dropped when
  // it arrives.
  LoadFonts(
      [this, table, change = ++changes_] {
        // The player may have chosen another language since, whose letters were there sooner.
        if (change != changes_) return;
        const Table old = std::exchange(*currentStringTable_, table);
        LogManager::Log("current locale: ", table->Locale, " table changed from: ", old->Locale,
                        " to: ", table->Locale);
        // Raised after the exchange, so that receivers who look up their texts again get the new
        // language.
        EventBus<LocalizationEvents::LocaleLanguageChanged>::Raise({});
      },
      table->Locale);
}

Task<> Localizer::LoadFontForDummyTextObject(Ref<Text> text) {
  if (FontManager) co_await FontManager->LoadFontForDummyTextObject(text);
}

// Looking up.

std::string Localizer::GetLocalizedString(std::string_view entryName, std::string_view smartEntry) {
  return GetLocalizedStringFromTable(*currentStringTable_, entryName, smartEntry);
}

std::string Localizer::GetLocalizedStringFromTable(std::string_view tableName, std::string_view entryName,
                                                   std::string_view smartEntry) {
  return GetLocalizedStringFromTable(Run::Current().StringTables().Current(tableName), entryName, smartEntry);
}

std::string Localizer::GetLocalizedStringFromTable(const Table& table, std::string_view entryName,
                                                   std::string_view smartEntry) {
  // No table gives an empty text, without a warning.
  if (!table) return {};
  if (std::optional<std::string> text = table->Text(entryName, smartEntry)) return *text;
  LogManager::LogWarning("There is no text for ", entryName);
  // For a missing "Title", testers read "There is no Title" on the screen; players see nothing.
  return VeskClient::IsTester() ? JoinText("There is no ", entryName) : "";
}

std::string Localizer::GetLocalizedStringSkipTester(std::string_view tableName, std::string_view entryName,
                                                    std::string_view smartEntry) {
  // A missing text stays empty for testers too, and nothing is logged.
  return Run::Current().StringTables().Current(tableName)->Text(entryName, smartEntry).value_or("");
}

}  // namespace quillon
