/*
 * Shows message boxes as clones of one loaded tree. The port object below takes each request,
 * supplies the captions, opens a clone and hands it the texts and callbacks. The clone keeps the
 * callbacks until the player answers, and is destroyed after the answer has been passed on.
 * Requests do not share a box, so several can be open at once.
 */
#include "ui/PlainMessageBox.h"

#include "engine/content/Content.h"
#include "engine/screen/Label.h"
#include "foundation/types/Describe.h"
#include "platform/scene/MaskableGraphic_Extension.h"

namespace qorv {

QORV_DESCRIBE(PlainMessageBox) {
  type.Add("m_title", &Self::m_title);
  type.Add("m_message", &Self::m_message);
  type.Add("m_okText", &Self::m_okText);
  type.Add("m_noText", &Self::m_noText);
  type.Add("m_noButton", &Self::m_noButton);
  type.Method("OnClickOK", &Self::OnClickOK);
  type.Method("OnClickNo", &Self::OnClickNo);
}

namespace {

class PlainMessageBoxes final : public MessageBoxPort {
 public:
  // The only instance is the static object below, so this registration happens during static
  // initialization, without a call from elsewhere.
  PlainMessageBoxes() { Install(this); }

  void QorvOK(Box a_box) override { Open(std::move(a_box), Caption("OK"), nullptr); }
  void QorvYesNo(Box a_box) override { Open(std::move(a_box), Caption("Yes"), Caption("No")); }
  void GreenRed(Box a_box, Ref<LocalizationText> a_greenText, Ref<LocalizationText> a_redText) override {
    Open(std::move(a_box), a_greenText, a_redText);
  }
  void QorvOpsMessage(Ref<LocalizationText> a_title, const std::string& a_opsMessage) override {
    Box box;
    box.title = std::move(a_title);
    // The message is finished text and not a LocalizationText, so Fill runs without one and
    // SetMessage has to come after it.
    if (PlainMessageBox* opened = Open(std::move(box), Caption("OK"), nullptr)) opened->SetMessage(a_opsMessage);
  }

 private:
  static Ref<LocalizationText> Caption(const char* a_key) { return New<LocalizationText>("Patching", a_key); }
  // Returns null if the tree cannot be loaded. The box is then dropped together with its
  // callbacks, and neither of them is called.
  static PlainMessageBox* Open(Box a_box, const Ref<LocalizationText>& a_okText,
                               const Ref<LocalizationText>& a_noText) {
    PlainMessageBox* opened = PlainMessageBox::Open();
    if (opened) opened->Fill(std::move(a_box), a_okText.Get(), a_noText.Get());
    return opened;
  }
} s_plainMessageBoxes;

}  // namespace

PlainMessageBox::PlainMessageBox() = default;
PlainMessageBox::~PlainMessageBox() = default;

PlainMessageBox* PlainMessageBox::Open() {
  const Ref<SceneObject> tree = Content::Load<SceneObject>("Stock/MessageBox");
  return tree ? SceneObject::Clone(*tree)->Get<PlainMessageBox>() : nullptr;
}

void PlainMessageBox::Fill(MessageBoxPort::Box a_box, LocalizationText* a_okText, LocalizationText* a_noText) {
  if (m_title) m_title->Owner().SetActive(a_box.title != nullptr);
  MaskableGraphic_Extension::SetText(m_title, a_box.title.Get());
  MaskableGraphic_Extension::SetText(m_message, a_box.text.Get(), a_box.arguments.Get());
  MaskableGraphic_Extension::SetText(m_okText, a_okText);
  MaskableGraphic_Extension::SetText(m_noText, a_noText);
  // Requests with a single button pass a null No caption, which hides the second button here.
  if (m_noButton) m_noButton->SetActive(a_noText != nullptr);
  m_onOK = std::move(a_box.onOK);
  m_onNo = std::move(a_box.onNo);
}

void PlainMessageBox::SetMessage(const std::string& a_message) {
  if (m_message) m_message->SetText(a_message);
}

// What is called may open the next box.
void PlainMessageBox::Answer(const std::function<void()>& a_callback) {
  // The callback may be a member of this box, so it has to run before the box is destroyed.
  if (a_callback) a_callback();
  Destroy(&Owner());
}

}  // namespace qorv
