/*
 * Picks the active camera with the highest Priority and eases the view towards it. The glide is
 * kept between calls of UpdateView.
 */
#include "engine/draw/Camera.h"

#include "engine/core/Time.h"
#include "engine/draw/View.h"
#include "engine/scene/World.h"

namespace quillon {
namespace {

/// The way from one camera to the next.
struct Glide {
  Ref<Camera> To;
  Vec2 FromCenter;
  float FromSize = 0;
  double Begun = 0;
};
Glide glide;

}  // namespace

Camera* Camera::Main() {
  Camera* main = nullptr;
  for (Camera* camera : World::FindAll<Camera>()) {
    if (camera->IsActive() && (!main || camera->Priority > main->Priority)) main = camera;
  }
  return main;
}

void Camera::UpdateView() {
  Camera* main = Main();
  if (!main) return;
  if (glide.To != Ref<Camera>(main)) {
    bool isFirst = !glide.To;
    // With no camera before, the glide began long ago and the view jumps. Otherwise it starts from
    // the present view, even halfway through another glide.
    glide = {main, View::Center(), View::Size(), isFirst ? -1e9 : Time::Now()};
  }
  double passed = Time::Now() - glide.Begun;
  // A BlendSeconds of 0 gives 1 without dividing.
  float share = passed >= main->BlendSeconds ? 1 : float(passed / main->BlendSeconds);
  share = share * share * (3 - 2 * share);
  View::LookAt(Lerp(glide.FromCenter, main->Place().Position().Flat(), share), Lerp(glide.FromSize, main->Size, share));
}

}  // namespace quillon
