#pragma once
#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "engine/scene/References.h"

namespace quillon {

class Text;

/// The window of the local store: it names a product and its price, says that no money is taken, and asks.
class TestStore : public Component {
 public:
  Ref<Text> Title;
  Ref<Text> Price;
  using Members = Fields<Field<&TestStore::Title>, Field<&TestStore::Price>>;

  void Ask(const std::string& titleKey, const std::string& price, std::function<void(bool buys)> answered);

  void Answer(bool buys);
  using Actions = Methods<Method<&TestStore::Answer>>;

 private:
  std::function<void(bool)> answered_;
};

}  // namespace quillon
