#pragma once
#include <string>
#include <vector>

#include "data/assets/MainAssetHolder.h"
#include "engine/scene/Assets.h"
#include "framework/core/MorvelSingletonSubscriber.h"

namespace quillon {

/// Brings what isn't on the device. It downloads nothing yet.
class ContentDownloader : public MorvelSingletonSubscriber<ContentDownloader> {
 public:
  /// The way to all art that designers exchange.
  Asset<quillon::MainAssetHolder> MainAssetHolder;
  /// The characters there are, one for each episode.
  std::vector<std::string> MetaCharacterTemplates;

  using Members = Fields<MorvelSingletonSubscriber::Members, Field<&ContentDownloader::MainAssetHolder>,
                         Field<&ContentDownloader::MetaCharacterTemplates>>;
};

}  // namespace quillon
