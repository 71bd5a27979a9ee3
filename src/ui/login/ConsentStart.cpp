#include "ui/login/ConsentStart.h"

#include "engine/device/Device.h"
#include "engine/scene/SceneObject.h"
#include "engine/scene/Scenes.h"
#include "foundation/types/Describe.h"
#include "localisation/LocalizationText.h"
#include "net/ports/MessageBoxPort.h"
#include "services/login/PrivacyPolicy.h"
#include "ui/login/PrivacyPolicyView.h"

namespace qorv {

QORV_DESCRIBE(ConsentStart) {
  QORV_FIELDS(m_policy);
}

static std::string s_next;

ConsentStart::ConsentStart() = default;
ConsentStart::~ConsentStart() = default;

void ConsentStart::LoadScene(const std::string& a_scene) {
  const Ref<PrivacyPolicy> policy = PrivacyPolicy::Instance();
  if (!policy->IsInitialized()) policy->LoadLocal();
  bool isRequired = true;
  if (policy->IsInitialized()) PrivacyPolicy::HasOptedIn(isRequired);
  s_next = a_scene;
  Scenes::Load(isRequired ? "Consent" : a_scene);
}

void ConsentStart::OnStarted() {
  if (PrivacyPolicy::Get().IsInitialized()) {
    m_policy->OnClose = [] { Scenes::Load(s_next); };
    m_policy->Owner().SetActive(true);
    return;
  }
  MessageBoxPort::Box box;
  box.text = New<LocalizationText>("Patching", "RestartRequired");
  box.onOK = [] { Device::Quit(); };
  MessageBoxPort::Get().QorvOK(std::move(box));
}

}  // namespace qorv
