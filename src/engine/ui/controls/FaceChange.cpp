#include "engine/ui/controls/FaceChange.h"

#include "engine/core/Text.h"
#include "engine/scene/Object.h"

namespace quillon {

bool FaceChange::Begin(const Object& object, std::string_view ending) {
  End();
  Image* face = object.Get<Image>();
  const Sprite* other = face && face->Sprite ? Art::Find(JoinText(face->Sprite->Name, ending)) : nullptr;
  if (!other) return false;
  face_ = face;
  usual_ = face->Sprite;
  face->Sprite = shown_ = other;
  return true;
}

void FaceChange::End() {
  // Somebody may have given it a new picture meanwhile.
  if (face_ && face_->Sprite == shown_) face_->Sprite = usual_;
  face_ = nullptr;
}

}  // namespace quillon
