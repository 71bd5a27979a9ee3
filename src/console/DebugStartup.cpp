/*
 * Turns a button press or an attached debugger into a scene load. OnFrame polls for the debugger
 * only on a DebuggerConnect button and then takes the same path as a press: OnButtonClick, which
 * passes on the reset choice before it loads m_startScene.
 */
#include "console/DebugStartup.h"

#include "client/start/QorvSimClient.h"
#include "engine/device/Device.h"
#include "engine/scene/Scenes.h"
#include "engine/screen/Button.h"
#include "engine/screen/Visual.h"
#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE(DebugStartup) {
  QORV_FIELDS(m_startScene, m_launchButtonType, m_readyColor, m_selectedColor, m_otherOptions);
  QORV_METHODS(OnButtonClick);
}
QORV_DESCRIBE_ENUM(DebugStartup::LaunchButtonType) {
  QORV_MEMBERS(DebugStartup::LaunchButtonType, DebuggerConnect, ResetAndLaunch, NormalLaunch);
}

static void TintButton(const Component& a_part, Color a_color) {
  if (auto* visual = a_part.Get<Visual>()) visual->SetColor(a_color);
}

void DebugStartup::OnStarted() {
  TintButton(*this, m_readyColor);
}

void DebugStartup::OnFrame() {
  if (m_launchButtonType != LaunchButtonType::DebuggerConnect || !Device::DebuggerAttached()) return;
  SetEnabled(false);  // start only once
  OnButtonClick();
}

// Calls SetForceReset for each button type, so a normal launch passes false explicitly. The other
// buttons are disabled so that they cannot start a second load.
void DebugStartup::OnButtonClick() {
  QorvSimClient::SetForceReset(m_launchButtonType == LaunchButtonType::ResetAndLaunch);
  TintButton(*this, m_selectedColor);
  for (const Ref<Button>& other : m_otherOptions) {
    TintButton(*other, {0.5f, 0.5f, 0.5f, 1});
    other->SetInteractive(false);
  }
  Scenes::Load(m_startScene);
}

}  // namespace qorv
