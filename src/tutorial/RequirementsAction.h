// A step that waits until its requirements are met.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

namespace ServerShared {
class RequirementList;
}

class RequirementsAction : public StatefulAction {
  QORV_TYPE(RequirementsAction, StatefulAction)
 public:
  RequirementsAction();
  ~RequirementsAction() override;

  ActionResult CheckResult(GameInstance* a_game) override;

 private:
  Ref<ServerShared::RequirementList> m_requirements;
};

}  // namespace qorv
