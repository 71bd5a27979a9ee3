#include "tutorial/TutorialTargets.h"

#include "platform/scene/GameObject_Extension.h"
#include "simulation/combat/CombatManager.h"
#include "ui/army/ArsenalUI.h"
#include "ui/flow/FlowServices.h"
#include "ui/flow/QorvUICentralizer.h"
#include "ui/safes/OpenMeteorUI.h"

namespace qorv {

SceneObject* TutorialTargets::Find(const std::string& a_name) {
  return a_name.empty() ? nullptr : GameObject_Extension::FindOrFindClone(a_name);
}

ArsenalUI* TutorialTargets::Arsenal() {
  ArsenalUI* arsenal = ArsenalUI::Instance();
  return arsenal && arsenal->Running() ? arsenal : nullptr;
}

OpenMeteorUI* TutorialTargets::OpenMeteor() {
  OpenMeteorUI* meteor = QorvUICentralizer::HasInstance() ? QorvUICentralizer::Instance()->OpenMeteor() : nullptr;
  return meteor && meteor->Running() ? meteor : nullptr;
}

PlayerInstance* TutorialTargets::Player() {
  return FlowServices::Player();
}
TownInstance* TutorialTargets::Town() {
  return FlowServices::Town();
}
CombatManager* TutorialTargets::Combat() {
  return FlowServices::Combat();
}
bool TutorialTargets::IsInCombat() {
  const CombatManager* combat = Combat();
  return combat && combat->InCombat();
}

}  // namespace qorv
