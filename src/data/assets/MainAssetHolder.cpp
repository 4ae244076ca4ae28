/*
 * Hands out parts of the content that is current at the moment of the call: the asset holders, and
 * single sounds by their kind. These lookups read the shared current holder anew and give null
 * while there is none, so callers have to check.
 */
#include "data/assets/MainAssetHolder.h"

#include <algorithm>

namespace quillon {

template <class T>
static std::shared_ptr<T> Get(Asset<T> MainAssetHolder::* holder) {
  // This copy of the pointer keeps the holder alive while its member is read, even if another
  // becomes current.
  const auto main = MainAssetHolder::GetMainAssetHolder();
  return main ? ((*main).*holder).Shared() : nullptr;
}

std::shared_ptr<CommonAssetHolder> MainAssetHolder::GetCommonAssetHolder() {
  return Get(&MainAssetHolder::CommonAssetHolder);
}
std::shared_ptr<GameplayAssetHolder> MainAssetHolder::GetGameplayAssetHolder() {
  return Get(&MainAssetHolder::GameplayAssetHolder);
}
std::shared_ptr<MetaAssetHolder> MainAssetHolder::GetMetaAssetHolder() {
  return Get(&MainAssetHolder::MetaAssetHolder);
}
std::shared_ptr<PopupAssetHolder> MainAssetHolder::GetPopupAssetHolder() {
  return Get(&MainAssetHolder::PopupAssetHolder);
}
std::shared_ptr<SplashAssetHolder> MainAssetHolder::GetSplashAssetHolder() {
  return Get(&MainAssetHolder::SplashAssetHolder);
}

GameName MainAssetHolder::GetGameName() const {
  if (PackageName == "com.quillon.game") return GameName::Quillon;
  return PackageName == "com.brastow.game" ? GameName::Brastow : GameName::None;
}

std::shared_ptr<SfxItem> SFXConfig::GetSfxItem(Sounds sound) {
  const auto main = MainAssetHolder::GetMainAssetHolder();
  if (!main || !main->SfxConfig) return nullptr;
  const auto& list = main->SfxConfig->SfxList;
  // Empty entries are passed over; of two items with the same Type, the first in the list wins.
  auto found = std::ranges::find_if(list, [&](const auto& item) { return item && item->Type == sound; });
  return found == list.end() ? nullptr : *found;
}

}  // namespace quillon
