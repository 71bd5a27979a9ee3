// Shows the version of the client, unless the client configuration hides it.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Label;

class GameVersionUI final : public Component {
  QORV_TYPE(GameVersionUI, Component)
 public:
  GameVersionUI();
  ~GameVersionUI() override;

  void Init();
  void OnStarted() override;

 private:
  Ref<Label> m_revisionField;
  Ref<Label> m_fpsField;
};

}  // namespace qorv
