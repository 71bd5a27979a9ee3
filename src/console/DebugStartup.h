// A button on the start screen for developers (DebugStart.scene). It starts the game normally, with a new player, or as
// soon as a debugger is attached.
#pragma once

#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"

namespace qorv {

class Button;

class DebugStartup final : public Component {
  QORV_TYPE(DebugStartup, Component)
 public:
  enum class LaunchButtonType : int32_t { DebuggerConnect, ResetAndLaunch, NormalLaunch };

  void OnButtonClick();

  void OnStarted() override;
  void OnFrame() override;

 private:
  // Set by the .scene file.
  std::string m_startScene = "QS_Proto";
  LaunchButtonType m_launchButtonType = LaunchButtonType::DebuggerConnect;
  Color m_readyColor = Color::White;
  Color m_selectedColor = Color::White;
  std::vector<Ref<Button>> m_otherOptions;
};
QORV_ENUM(DebugStartup::LaunchButtonType)

}  // namespace qorv
