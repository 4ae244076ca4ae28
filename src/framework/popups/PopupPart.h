#pragma once
#include "engine/scene/Component.h"

namespace quillon {

/// Tells what an image is to the popup in which it stands, so that it gets the picture that all popups share.
///
///     "PopupPart": { "Kind": "Header" }
class PopupPart : public Component {
 public:
  enum class PartKind : std::int32_t { Background, Inner, Header, CloseButton };

  PartKind Kind = PartKind::Background;
  using Members = Fields<Field<&PopupPart::Kind>>;
};

}  // namespace quillon
