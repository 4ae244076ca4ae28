/*
 * Hands the component classes of the character, edit, episodes, tasks and visit folders to
 * ComponentType::Register, one call for each folder, which is why the headers of all five meet
 * here.
 */
#include "home/episodes/EpisodeComponents.h"

#include "engine/scene/ComponentType.h"
#include "home/character/EditCategoryButton.h"
#include "home/character/Portrait.h"
#include "home/character/SkeletonCharacterController.h"
#include "home/character/SkeletonCharacterItemController.h"
#include "home/edit/CharacterEdit.h"
#include "home/edit/EditPanel.h"
#include "home/edit/EditScreen.h"
#include "home/edit/MetaEditIcon.h"
#include "home/edit/OptionPanel.h"
#include "home/episodes/EpisodeProgressController.h"
#include "home/episodes/NewCharacterPopup.h"
#include "home/episodes/RevealPopup.h"
#include "home/tasks/AnimatedTaskStar.h"
#include "home/tasks/MetaTaskPopup.h"
#include "home/tasks/MetaTaskPopupItem.h"
#include "home/tasks/StarPopup.h"
#include "home/visit/VisitCharItem.h"
#include "home/visit/VisitScreen.h"

namespace quillon {

// Classes are listed singly, even where one header brings several: Page4MiddleView comes with
// EditScreen.h, and both halves of the make-over button with MetaEditIcon.h. A new class in such a
// header is therefore not registered by the include alone; it needs its own place in a list.
void RegisterEpisodeComponents() {
  ComponentType::Register<EditCategoryButton, Portrait, SkeletonCharacterController, SkeletonCharacterItemController,
                          SkeletonCharacterItemControllerBig, SkeletonCharacterItemControllerGigantic>();
  ComponentType::Register<CharacterEdit, EditPanel, EditScreen, MetaEditIconInner, MetaEditIconOuter, OptionPanel,
                          Page4MiddleView>();
  ComponentType::Register<EpisodeProgressController, NewCharacterPopup, RevealPopup>();
  ComponentType::Register<AnimatedTaskStar, MetaTaskPopup, MetaTaskPopupItem, StarPopup>();
  ComponentType::Register<VisitCharItem, VisitScreen>();
}

}  // namespace quillon
