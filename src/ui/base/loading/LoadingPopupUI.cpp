#include "ui/base/loading/LoadingPopupUI.h"

#include "assets/AssetCacher.h"
#include "client/start/QorvSimClient.h"
#include "engine/net/WebRequest.h"
#include "engine/screen/ScreenRect.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ServerActionManager.h"
#include "ui/base/MainUICanvas.h"
#include "ui/base/QorvUISettings.h"
#include "ui/base/UIManager.h"
#include "ui/base/boxes/QorvPlatformMessageBox.h"

namespace qorv {

QORV_DESCRIBE(LoadingPopupUI) {}

static Ref<LoadingPopupUI> s_instance;

LoadingPopupUI* LoadingPopupUI::Instance() {
  return s_instance.Get();
}

void LoadingPopupUI::ShowLoadingPopup() {
  const QorvSimClient* client = QorvSimClient::Instance();
  MainUICanvas* canvas = MainUICanvas::Instance();
  if (s_instance || !client || !client->UISettings() || !canvas) return;
  s_instance = canvas->LoadAndInstantiateTID<LoadingPopupUI>(client->UISettings()->LoadingPopupTID());
  if (s_instance) s_instance->Owner().MoveLast();
}

void LoadingPopupUI::GiveWayTo(const SceneObject& a_box) {
  if (!s_instance) return;
  // What the player is asked now says more than that it takes long.
  if (const Ref<QorvPlatformMessageBox> before = std::exchange(s_instance->m_explanation, nullptr)) {
    before->ForceCloseUI();
  }
  if (s_instance->Owner().Parent() != a_box.Parent()) return;
  if (s_instance->Owner().Order() > a_box.Order()) s_instance->Owner().SetOrder(a_box.Order());
}

static bool IsAnswerDue() {
  if (!ServerActionManager::HasInstance()) return true;
  const ServerActionManager& actions = *ServerActionManager::Instance();
  return actions.IsWaitingOnBatch() || !actions.WaitingActions().empty() || !actions.WaitingRequests().empty() ||
         !WebRequest::UnderWay().empty();
}

void LoadingPopupUI::OnFrame() {
  constexpr float c_patience = 8;  // seconds
  constexpr float c_longestPause = 2;
  const UIManager* manager = UIManager::Instance();
  if (!manager || (!m_explanation && manager->GetUI(MessageBox::TID()))) return;
  m_paused = IsAnswerDue() ? 0 : m_paused + Clock::Step();
  if (m_paused > c_longestPause) return HideLoadingPopup();
  if (m_waited >= c_patience) return;
  m_waited += Clock::Step();
  if (m_waited < c_patience) return;
  const Ref<LocalizationText> text = New<LocalizationText>("Server", "Slow");
  m_explanation = QorvPlatformMessageBox::QorvOK(nullptr, text, [self = Ref(this)] {
    if (self) self->m_explanation = nullptr;
  });
  if (m_explanation) m_explanation->SetStaysUntilAnswered(true);
}
// The answer has come.
void LoadingPopupUI::OnDestroyed() {
  if (m_explanation) m_explanation->ForceCloseUI();
}

void LoadingPopupUI::HideLoadingPopup() {
  if (s_instance) Destroy(&s_instance->Owner());
  s_instance = nullptr;
}

}  // namespace qorv
