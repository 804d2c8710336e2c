#include "engine/ui/Group.h"

#include "engine/tween/Motion.h"

namespace engine {

Tween Group::FadeTo(float alpha, float seconds) {
  return TweenTo(*this, &Group::Alpha, &Group::SetAlpha, alpha, seconds);
}

}  // namespace engine
