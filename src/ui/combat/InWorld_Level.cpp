#include "ui/combat/InWorld_Level.h"

#include "engine/animation/Animator.h"
#include "engine/content/ContentCheck.h"
#include "engine/screen/Label.h"
#include "engine/screen/Picture.h"
#include "foundation/types/Describe.h"
#include "ui/army/TokenSettings.h"
#include "ui/base/GameSettings.h"
#include "ui/combat/InWorldPlace.h"

namespace qorv {

QORV_DESCRIBE(InWorld_Level) {
  QORV_FIELDS(m_levelPanel, m_levelText, m_animator);
  type.Method("Animator_OnGone", &Self::Animator_OnGone).With(New<AwaitedCall>());
}
QORV_DESCRIBE(LevelUpPlateUI) {
  QORV_FIELDS(m_levelNumber, m_levelIcon);
}

Color RarityTint(Enums::RARITY a_rarity) {
  return GameSettings::Tokens().GetRarityColorTint(a_rarity);
}

void InWorld_Level::Init(int32_t a_level, Enums::RARITY a_rarity, SceneObject* a_follow) {
  m_followTransform = a_follow;
  if (m_levelPanel) m_levelPanel->SetColor(RarityTint(a_rarity));
  if (m_levelText) m_levelText->SetText(std::to_string(a_level));
  Owner().MoveFirst();  // below the health bars
}

void InWorld_Level::AnimateAwayAndDestroy() {
  if (m_animator) {
    m_animator->SetEnabled(true);
  } else {
    Destroy(&Owner());
  }
}

void InWorld_Level::Animator_OnGone() {
  Destroy(&Owner());
}

void InWorld_Level::OnLateFrame() {
  if (m_followTransform) {
    PlaceOnCanvas(Owner(), m_followTransform->Position());
  } else {
    Destroy(&Owner());
  }
}

void LevelUpPlateUI::SetLevelDisplay(int32_t a_level, Enums::RARITY a_rarity) {
  if (m_levelNumber) m_levelNumber->SetText(std::to_string(a_level));
  if (m_levelIcon) m_levelIcon->SetColor(RarityTint(a_rarity));
}

}  // namespace qorv
