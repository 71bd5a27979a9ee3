// Where the steps of tutorials find what they are about. None when it is not there, or not shown.
#pragma once

#include <string>

namespace qorv {

class ArsenalUI;
class CombatManager;
class OpenMeteorUI;
class PlayerInstance;
class SceneObject;
class TownInstance;

struct TutorialTargets {
  // A shown object of that name, or a copy of one. An empty name names nothing.
  static SceneObject* Find(const std::string& a_name);
  // The arsenal while it is open.
  static ArsenalUI* Arsenal();
  // The screen of opened meteors while it is open.
  static OpenMeteorUI* OpenMeteor();

  static PlayerInstance* Player();
  static TownInstance* Town();  // that is shown
  static CombatManager* Combat();
  static bool IsInCombat();
};

}  // namespace qorv
