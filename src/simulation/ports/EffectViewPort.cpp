#include "simulation/ports/EffectViewPort.h"

#include <fmt/format.h>

#include "engine/view/Color32.h"

namespace qorv {

std::string FloatTextHelper::WrapStringInColor(const std::string& a_text, Color a_color) {
  const Color32 color(a_color);
  return fmt::format("<color=#{:02X}{:02X}{:02X}{:02X}>{}</color>", color.r, color.g, color.b, color.a, a_text);
}

Ref<CombatEffect> EffectViewPort::CreateInstance(PresentationEffectInfo&, GameEventParticipant&) {
  return nullptr;
}

}  // namespace qorv
