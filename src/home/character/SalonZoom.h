#pragma once

namespace quillon {

class Object;

/// On the way from the home page to the next one the player comes closer to the character, as long as its hair is made
/// over there. `share` goes from 0 at home to 1. For a home of four pages: this game has three.
void ZoomToSalon(Object* character, Object* background, float share);

}  // namespace quillon
