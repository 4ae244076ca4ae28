/*
 * Registers the component classes of the endless treasure in one call; a new one has to be added
 * to the list by hand, even if its base is there.
 */
#include "features/treasure/TreasureComponents.h"

#include "engine/scene/ComponentType.h"
#include "features/treasure/EndlessTreasureIcon.h"
#include "features/treasure/EndlessTreasureOfferView.h"
#include "features/treasure/EndlessTreasurePopup.h"

namespace quillon {

void RegisterTreasureComponents() {
  ComponentType::Register<EndlessTreasureIconInner, EndlessTreasureIconOuter, EndlessTreasureOfferBase,
                          EndlessTreasureOfferVertical, EndlessTreasureOfferView, EndlessTreasureUIBase>();
}

}  // namespace quillon
