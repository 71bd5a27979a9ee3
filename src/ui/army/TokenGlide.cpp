#include "ui/army/TokenGlide.h"

#include "engine/scene/SceneObject.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"

namespace qorv {

void TokenGlide::Begin(Component& a_host, SceneObject& a_view, SceneObject& a_home, float a_seconds) {
  Finish();
  m_view = &a_view;
  m_home = &a_home;
  m_routine = a_host.Start(GlideCR(a_seconds));
}

Routine TokenGlide::GlideCR(float a_seconds) {
  const Vector3 from = m_view->Position();
  for (float time = 0; time <= a_seconds && a_seconds > 0 && m_view && m_home; time += Clock::Step()) {
    m_view->SetPosition(Lerp(from, m_home->Position(), time / a_seconds));
    co_await NextFrame();
  }
  Finish();
}

void TokenGlide::Finish() {
  m_routine.Stop();
  const Ref<SceneObject> view = std::exchange(m_view, nullptr);
  const Ref<SceneObject> home = std::exchange(m_home, nullptr);
  if (view && home) AttachCentered(*view, *home);
}

void TokenGlide::AttachCentered(SceneObject& a_view, SceneObject& a_home) {
  a_view.SetParent(&a_home, Keep::Local);
  a_view.SetLocalPosition({});
  if (ScreenRect* rect = a_view.Rect()) rect->SetAt({});
}

}  // namespace qorv
