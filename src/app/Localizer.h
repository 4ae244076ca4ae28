#pragma once
#include <functional>
#include <memory>
#include <string>
#include <string_view>

#include "app/FontManager.h"
#include "engine/core/ClassState.h"
#include "engine/core/Task.h"
#include "engine/scene/References.h"
#include "engine/system/StringTables.h"

namespace quillon {

class Text;

/// Turns keys into texts of the player's language. Whoever asks always gets an answer: for a text that isn't there,
/// players read nothing, and testers read which key it was.
///
///     Localizer::GetLocalizedString("key_level_numbered", "12");
class Localizer : public Component {
 public:
  using Table = StringTables::Table;

  std::string DefaultStringTable{StringTables::Main};
  Ref<quillon::FontManager> FontManager;
  using Members = Fields<Field<&Localizer::DefaultStringTable>, Field<&Localizer::FontManager>>;

  static Localizer* Instance() { return instance_->Get(); }
  /// Whether the first texts and their fonts are there.
  static inline ClassState<bool> Initialized;

  /// Brings the texts and the fonts for them. The callback is told true as soon as both are there.
  Task<> Initialize(std::function<void(bool)> tableInitCallback = nullptr);

  /// `smartEntry` takes the place of "{0}". Before the first texts are there, every answer is empty.
  static std::string GetLocalizedString(std::string_view entryName, std::string_view smartEntry = {});
  static std::string GetLocalizedStringFromTable(std::string_view tableName, std::string_view entryName,
                                                 std::string_view smartEntry = {});
  static std::string GetLocalizedStringFromTable(const Table& table, std::string_view entryName,
                                                 std::string_view smartEntry = {});
  /// Empty for testers too, and without a message, if there is no such text.
  static std::string GetLocalizedStringSkipTester(std::string_view tableName, std::string_view entryName,
                                                  std::string_view smartEntry = {});

  /// The language in which the game was started. Only tests call it.
  const std::string& GetCurrentLocale() const { return currentLocale_; }
  /// Lets a hidden text know the letters of the language before it is needed.
  Task<> LoadFontForDummyTextObject(Ref<Text> text);

  void OnCreated() override;
  void OnStarted() override;

 private:
  void FinishInitialize(Table table);
  void OnLocaleChange();
  /// Calls back when the letters of a language are there, however that went.
  void LoadFonts(std::function<void()> done, const std::string& locale);

  static inline ClassState<Ref<Localizer>> instance_;
  static inline ClassState<Table> currentStringTable_;

  std::string currentLocale_;
  int changes_ = 0;  ///< of the language
};

}  // namespace quillon
