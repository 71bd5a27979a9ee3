// Asks the player for the name of the town, unless it has one. The step waits until the name is accepted.
#pragma once

#include <string>

#include "tutorial/StatefulAction.h"

namespace qorv {

class TownNamer;

class GetPlayerTownNameAction : public StatefulAction {
  QORV_TYPE(GetPlayerTownNameAction, StatefulAction)
 public:
  GetPlayerTownNameAction();
  ~GetPlayerTownNameAction() override;

  void Start() override;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() override;

 private:
  void GetTownName();
  void GotValidTownName(const std::string& a_name);

  int32_t m_TownNamerTID = 0;

  Ref<TownNamer> m_TownNamerInstance;
  bool m_haveValidTownName = false;
};

}  // namespace qorv
