#include "shop/ShopComponents.h"

#include "engine/scene/ComponentType.h"
#include "engine/scene/Object.h"
#include "shop/CosmeticTileItemPackageController.h"
#include "shop/IAPController.h"
#include "shop/ShopIcon.h"

namespace quillon {

void RegisterShopComponents() { ComponentType::Register<CosmeticTileItemPackageController, IAPController, ShopIcon>(); }

}  // namespace quillon
