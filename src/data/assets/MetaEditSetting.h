#pragma once
#include <cstdint>

#include "engine/core/Fields.h"

namespace quillon {

enum class MetaEditType : std::int32_t { Unset, Main, Salon, Wardrobe };

/// How close the home screen goes to the character for one kind of make-over.
struct MetaEditSetting {
  MetaEditType Type{};
  float CharacterScale = 0;
  float CharacterOffsetY = 0;
  float ZoomInDuration = 0;  ///< in seconds, like the next
  float ZoomOutDuration = 0;
  float BackgroundScale = 0;
  float BackgroundOffsetY = 0;

  using Members = Fields<Field<&MetaEditSetting::Type>, Field<&MetaEditSetting::CharacterScale>,
                         Field<&MetaEditSetting::CharacterOffsetY>, Field<&MetaEditSetting::ZoomInDuration>,
                         Field<&MetaEditSetting::ZoomOutDuration>, Field<&MetaEditSetting::BackgroundScale>,
                         Field<&MetaEditSetting::BackgroundOffsetY>>;
};

}  // namespace quillon
