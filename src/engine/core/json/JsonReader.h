#pragma once
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/core/json/JsonNode.h"

namespace quillon {

/// How much a text may differ from what is expected.
enum class JsonRules {
  Stored,    ///< the game wrote it itself: unknown names are passed over
  Designed,  ///< a designer wrote it: unknown names are problems too
  Remote,    ///< a server sent it: names in any case, null never overwrites, numbers and texts turn into each other
  Operated,  ///< an operator wrote it for a server to send: as `Remote`, but unknown names are problems too
};

/// What types of a certain folder need to read their values, like the objects of a layout that references name.
class JsonContext {
 protected:
  ~JsonContext() = default;
};

struct JsonOptions {
  JsonRules Rules = JsonRules::Stored;
  /// Names the text in messages: a file, or the key of a stored record.
  std::string_view Source = {};
  /// Receives the problems, which are logged as warnings otherwise.
  std::vector<std::string>* Problems = nullptr;
  JsonContext* Context = nullptr;
};

/// One reading of a text: its rules, the way to the value being read, and the problems on it.
///
/// A value that isn't of the expected kind is a problem, not a failure: it stays as it was, and reading goes on.
class JsonReader {
 public:
  explicit JsonReader(const JsonOptions& options = {}) : options_(options) {}

  const JsonOptions& Options() const { return options_; }
  bool IsRemote() const { return options_.Rules == JsonRules::Remote || options_.Rules == JsonRules::Operated; }
  /// Whether somebody wrote the text by hand, so that an unknown name is a slip.
  bool IsByHand() const { return options_.Rules == JsonRules::Designed || options_.Rules == JsonRules::Operated; }

  /// Reports "UserEntity.l: expected a number, found text", except for a null, which means "as it was". Always false,
  /// so that a type can return it.
  bool Expected(std::string_view what, JsonNode found);
  /// Reports any other problem with the current value; false too.
  bool Report(std::string_view problem);

  /// Asks the innermost list that is being read to do without its current item; only of what a server sends.
  void LeaveItemOut() { isItemLeftOut_ = IsRemote(); }
  /// Whether the item just read is such a one. Asking answers it.
  bool TakeLeftOut() { return std::exchange(isItemLeftOut_, false); }

  /// One step on the way to the current value: the member of an object or the place in a list.
  class Step {
   public:
    explicit Step(JsonReader& reader) : reader_(reader), outer_(reader.innermost_) { reader.innermost_ = this; }
    ~Step() { reader_.innermost_ = outer_; }
    Step(const Step&) = delete;
    Step& operator=(const Step&) = delete;

    std::string_view Record;  ///< the class that the member belongs to
    std::string_view Name;
    std::size_t Index = 0;  ///< counts when there is no name

   private:
    friend class JsonReader;
    JsonReader& reader_;
    const Step* outer_;
  };

 private:
  std::string Path() const;

  JsonOptions options_;
  const Step* innermost_ = nullptr;
  int problems_ = 0;
  bool isItemLeftOut_ = false;
};

}  // namespace quillon
