// Base class of steps that wait for an event that is raised after their start.
#pragma once

#include "tutorial/StatefulAction.h"

namespace qorv {

class ListenerAction : public StatefulAction {
  QORV_TYPE(ListenerAction, StatefulAction)
 public:
  void Start() final;
  ActionResult CheckResult(GameInstance* a_game) override;
  void CleanUp() final;

 protected:
  // Listen may call Happen if there is nothing to wait for.
  virtual void Listen() = 0;
  virtual void StopListening() = 0;
  void Happen() { m_happened = true; }
  bool Happened() const { return m_happened; }

 private:
  bool m_happened = false;
};

}  // namespace qorv
