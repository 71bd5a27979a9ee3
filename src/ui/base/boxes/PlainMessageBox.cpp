#include "ui/base/boxes/PlainMessageBox.h"

#include "engine/content/Content.h"
#include "engine/routines/Routine.h"
#include "engine/screen/Label.h"
#include "foundation/time/Clock.h"
#include "foundation/types/Describe.h"
#include "localisation/MaskableGraphic_Extension.h"

namespace qorv {

QORV_DESCRIBE(PlainMessageBox) {
  QORV_FIELDS(m_window, m_title, m_message, m_okText, m_noText, m_noButton);
  QORV_METHODS(OnClickOK, OnClickNo);
}

namespace {

class PlainMessageBoxes final : public MessageBoxPort {
 public:
  const Installation installed{*this};

  void QorvOK(Box a_box) override { PlainMessageBox::Open(std::move(a_box), Text("OK")); }
  void QorvYesNo(Box a_box) override { PlainMessageBox::Open(std::move(a_box), Text("Yes"), Text("No")); }
  void GreenRed(Box a_box, Ref<LocalizationText> a_greenText, Ref<LocalizationText> a_redText) override {
    PlainMessageBox::Open(std::move(a_box), a_greenText, a_redText);
  }
  void QorvOpsMessage(Ref<LocalizationText> a_title, const std::string& a_opsMessage) override {
    Box box;
    box.title = std::move(a_title);
    box.text = Text("Generic");
    box.arguments = New<MadlibBlock>();
    box.arguments->AddArg("TEXT", a_opsMessage);
    const PlainMessageBox* opened = PlainMessageBox::Open(std::move(box), Text("OK"));
    if (opened) opened->Owner().KeepAcrossScenes();  // the game may start before the player has read the message
  }

 private:
  static Ref<LocalizationText> Text(const char* a_key) { return New<LocalizationText>("Patching", a_key); }
} s_plainMessageBoxes;

}  // namespace

PlainMessageBox::PlainMessageBox() = default;
PlainMessageBox::~PlainMessageBox() = default;

PlainMessageBox* PlainMessageBox::Open(MessageBoxPort::Box a_box, const Ref<LocalizationText>& a_okText,
                                       const Ref<LocalizationText>& a_noText) {
  const Ref<SceneObject> tree = Content::Load<SceneObject>("Stock/MessageBox");
  PlainMessageBox* opened = tree ? SceneObject::Clone(*tree)->Get<PlainMessageBox>() : nullptr;
  if (!opened) return nullptr;
  opened->m_title->Owner().SetActive(a_box.title != nullptr);
  opened->m_noButton->SetActive(a_noText != nullptr);
  MaskableGraphic_Extension::SetText(opened->m_title, a_box.title.Get());
  MaskableGraphic_Extension::SetText(opened->m_message, a_box.text.Get(), a_box.arguments.Get());
  MaskableGraphic_Extension::SetText(opened->m_okText, a_okText.Get());
  MaskableGraphic_Extension::SetText(opened->m_noText, a_noText.Get());
  opened->m_onOK = std::move(a_box.onOK);
  opened->m_onNo = std::move(a_box.onNo);
  return opened;
}

void PlainMessageBox::OnStarted() {
  Start(GrowCR());
}

Routine PlainMessageBox::GrowCR() {
  constexpr double c_seconds = 0.2;
  const double begin = Clock::Real();
  for (double passed = 0; passed < c_seconds; passed = Clock::Real() - begin) {
    m_window->SetLocalScale(Vector3::One * static_cast<float>(0.9 + 0.1 * passed / c_seconds));
    co_await NextFrame();
  }
  m_window->SetLocalScale(Vector3::One);
}

void PlainMessageBox::Answer(const std::function<void()>& a_callback) {
  if (a_callback) a_callback();
  Destroy(&Owner());
}

}  // namespace qorv
