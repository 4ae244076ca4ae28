#pragma once
#include "engine/core/Fields.h"

namespace quillon {

/// The character of an episode. Only where the home screen frames it is known yet.
struct MetaCharacterData {
  // How much higher it stands in each room.
  float MainCameraOffsetY = 0;
  float SalonCameraOffsetY = 0;
  float WardrobeCameraOffsetY = 0;

  using Members = Fields<Field<&MetaCharacterData::MainCameraOffsetY>, Field<&MetaCharacterData::SalonCameraOffsetY>,
                         Field<&MetaCharacterData::WardrobeCameraOffsetY>>;
};

}  // namespace quillon
