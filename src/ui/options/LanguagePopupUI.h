// Popup of the options for selecting the language. It has a toggle with a flag for each language.
#pragma once

#include <string>

#include "engine/screen/Toggle.h"
#include "engine/view/Sprite.h"

namespace qorv {

// Implemented by the options screen, which shows the flag of the current language.
class ILanguageImage {
 public:
  virtual ~ILanguageImage() = default;
  virtual void SetLanguageImage(const Ref<Sprite>& a_image) = 0;
};

class LanguagePopupUI final : public Component {
  QORV_TYPE(LanguagePopupUI, Component)
 public:
  LanguagePopupUI() = default;

  void Init(InterfaceRef<ILanguageImage> a_parent);
  void RefreshButtonStates();
  void OnLanguageSelectionChanged(bool a_value);
  void CloseUI(bool a_force);

  void OnCreated() override;

 private:
  void UpdateActiveToggle(Toggle* a_toggle, const std::string& a_code);
  void ShowImage(const Toggle& a_toggle);

  Ref<ToggleSet> m_langToggleGroup;
  Ref<Toggle> m_langToggle_en;
  Ref<Toggle> m_langToggle_fr;
  Ref<Toggle> m_langToggle_it;
  Ref<Toggle> m_langToggle_ge;
  Ref<Toggle> m_langToggle_sp;
  Ref<Toggle> m_langToggle_jp;
  Ref<Toggle> m_langToggle_ch;
  InterfaceRef<ILanguageImage> m_parent;

  struct Language {
    Ref<Toggle> Self::* toggle;
    const char* code;
  };
  static const Language c_languages[7];
};

}  // namespace qorv
