// Asks the user of the console for a text.
#pragma once

#include <functional>
#include <string>

#include "engine/scene/Component.h"
#include "foundation/events/Event.h"

namespace qorv {

class Label;
class TextInput;

class CSR_PopupPanel final : public Component {
  QORV_TYPE(CSR_PopupPanel, Component)
 public:
  using AcceptCallback = std::function<void(const std::string& a_text)>;

  CSR_PopupPanel();
  ~CSR_PopupPanel() override;

  void Initialize(const std::string& a_prompt, AcceptCallback a_acceptCallback);
  Event<const std::string&> del_acceptClicked;

  // --- Controls ---
  void AcceptClicked();
  void CancelClicked();

 private:
  // Set by the .tree file.
  Ref<TextInput> m_inputField;
  Ref<Label> m_promptText;
};

}  // namespace qorv
