#pragma once
#include <memory>
#include <vector>

#include "engine/core/Fields.h"
#include "engine/system/audio/Audio.h"
#include "events/kinds/Sounds.h"

namespace quillon {

/// A sound or a piece of music, and how loud it is.
struct SfxItem {
  Sounds Type{};
  ClipRef Clip;
  float Volume = 0;
  bool SecondarySound = false;       ///< it plays beside the music
  std::vector<ClipRef> Rising = {};  ///< in its place when it follows itself closely, each time one further

  using Members = Fields<Field<&SfxItem::Type>, Field<&SfxItem::Clip>, Field<&SfxItem::Volume>,
                         Field<&SfxItem::SecondarySound>, Field<&SfxItem::Rising>>;
};

/// All sounds of the game.
struct SFXConfig {
  std::vector<std::shared_ptr<SfxItem>> SfxList;

  using Members = Fields<Field<&SFXConfig::SfxList>>;

  /// None for a sound that isn't there.
  static std::shared_ptr<SfxItem> GetSfxItem(Sounds sound);
};

}  // namespace quillon
