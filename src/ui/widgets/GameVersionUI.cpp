/*
 * Fills the version label once the client has started up, since OnStarted only registers Init to
 * run at that point.
 */
#include "ui/widgets/GameVersionUI.h"

#include "client/start/QorvSimClient.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "net/ClientConfig.h"
#include "platform/scene/Control_Extensions.h"
#include "ui/base/UIUtils.h"

namespace qorv {

QORV_DESCRIBE(GameVersionUI) {
  QORV_FIELDS(m_revisionField, m_fpsField);
}

GameVersionUI::GameVersionUI() = default;
GameVersionUI::~GameVersionUI() = default;

void GameVersionUI::OnStarted() {
  const Ref<GameVersionUI> self = this;
  QorvSimClient::CallWhenStartupComplete([self] {
    // The component may be gone by the time startup completes, so the reference is checked first.
    if (self) self->Init();
  });
}

void GameVersionUI::Init() {
  // Stays hidden whichever way the setting goes.
  UIUtils::SetActive(m_fpsField, false);
  if (ClientConfig::Get().Get("VersionDisplayed") == "off") {
    UIUtils::SetActive(m_revisionField, false);
  } else {
    Text_Extension::SetText(m_revisionField, QorvSimClient::VersionString());
  }
}

}  // namespace qorv
