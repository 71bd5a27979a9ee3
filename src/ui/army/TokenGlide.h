// Takes the picture of a card home: from where it is it glides, above everything else, to the object that it belongs
// to. It arrives in any case; whoever has one calls Finish when it is hidden.
#pragma once

#include "engine/routines/Routine.h"

namespace qorv {

class SceneObject;

class TokenGlide {
 public:
  // The host is the component whose member it is.
  void Begin(Component& a_host, SceneObject& a_view, SceneObject& a_home, float a_seconds);
  bool Running() const { return static_cast<bool>(m_view); }
  void Finish();

  // To the middle of its home.
  static void PutHome(SceneObject& a_view, SceneObject& a_home);

 private:
  Routine GlideCR(float a_seconds);

  RoutineHandle m_routine;
  Ref<SceneObject> m_view;
  Ref<SceneObject> m_home;
};

}  // namespace qorv
