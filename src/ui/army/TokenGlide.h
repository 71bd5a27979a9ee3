// Moves the picture of a card smoothly to its home object, above everything else. The owner must call Finish when it is
// hidden; this puts the picture in its place immediately.
#pragma once

#include "engine/routines/Routine.h"

namespace qorv {

class SceneObject;

class TokenGlide {
 public:
  // a_host is the component that has this object as a member.
  void Begin(Component& a_host, SceneObject& a_view, SceneObject& a_home, float a_seconds);
  bool Running() const { return static_cast<bool>(m_view); }
  void Finish();

  // Makes a_view a child of a_home and centres it.
  static void AttachCentered(SceneObject& a_view, SceneObject& a_home);

 private:
  Routine GlideCR(float a_seconds);

  RoutineHandle m_routine;
  Ref<SceneObject> m_view;
  Ref<SceneObject> m_home;
};

}  // namespace qorv
