/*
 * Fades the loading screen through the base View and switches its trail objects on or off with it,
 * skipping empty entries.
 */
#include "spare/home/LoadingView.h"

#include "engine/scene/GameObject.h"

namespace game {

void LoadingView::Show() {
  View::Show();
  SetTrails(true);
}
void LoadingView::Hide() {
  View::Hide();
  SetTrails(false);
}

void LoadingView::SetTrails(bool active) {
  for (const Ref<GameObject>& trail : m_TrailParticles) {
    if (trail) trail->SetActive(active);
  }
}

}  // namespace game
