#include "platform/scene/MaskableGraphic_Extension.h"

#include "engine/screen/Label.h"
#include "platform/ports/LocalizedTextPort.h"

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
    } else if (LocalizedTextPort::IsInstalled()) {
      LocalizedTextPort& port = LocalizedTextPort::Get();
      const bool isPlain = !a_madlibs || port.Empty(*a_madlibs);
      label->SetText(isPlain ? port.Text(*a_caption) : port.GetStringWithFormat(*a_caption, *a_madlibs));
    }
  }
}

void MaskableGraphic_Extension::SetMadlibArgs(const Ref<Visual>& a_widget, const std::string& a_arg,
                                              const Value& a_value, bool a_refresh) {
  auto* text = As<ILocalizedText>(a_widget);
  if (!text) return;
  LocalizedTextPort::Get().AddArg(*text->MadLibs(), a_arg, a_value);
  if (a_refresh) text->RefreshText();
}

}  // namespace qorv
