#include "localisation/MaskableGraphic_Extension.h"

#include "localisation/LocalizationText.h"
#include "localisation/LocalizedText.h"
#include "localisation/MadlibBlock.h"

namespace qorv {

void MaskableGraphic_Extension::SetText(const Ref<Visual>& a_widget, LocalizationText* a_caption,
                                        MadlibBlock* a_madlibs) {
  if (auto* text = As<ILocalizedText>(a_widget)) {
    text->SetLocalizationText(a_caption);
    if (a_madlibs) text->SetMadLibs(a_madlibs);
    text->RefreshText();
  } else if (const Ref<Label> label = As<Label>(a_widget)) {
    if (!a_caption) {
      label->SetText("");
    } else {
      const bool isPlain = !a_madlibs || a_madlibs->Empty();
      label->SetText(isPlain ? a_caption->Text() : a_caption->GetStringWithFormat(*a_madlibs));
    }
  }
}

void MaskableGraphic_Extension::SetMadlibArgs(const Ref<Visual>& a_widget, const std::string& a_arg,
                                              const Value& a_value, bool a_refresh) {
  auto* text = As<ILocalizedText>(a_widget);
  if (!text) return;
  text->MadLibs()->AddArg(a_arg, a_value);
  if (a_refresh) text->RefreshText();
}

}  // namespace qorv
