// The level of a defence building, over it while the player scouts. With the attack it animates away.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class Label;
class Picture;

// Of tokens and all that shows their level; white without settings.
Color RarityTint(Enums::RARITY a_rarity);

class InWorld_Level final : public Component {
  QORV_TYPE(InWorld_Level, Component)
 public:
  void Init(int32_t a_level, Enums::RARITY a_rarity, SceneObject* a_follow);
  void AnimateAwayAndDestroy();  // its clip destroys it

  // Called by the clip that takes it away.
  void Animator_OnGone();

  void OnLateFrame() override;

 private:
  Ref<Picture> m_levelPanel;
  Ref<Label> m_levelText;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_followTransform;
};

// The number of a level on its plate: a part of health bars and name plates.
class LevelUpPlateUI final : public Component {
  QORV_TYPE(LevelUpPlateUI, Component)
 public:
  void SetLevelDisplay(int32_t a_level, Enums::RARITY a_rarity);

 private:
  Ref<Label> m_levelNumber;
  Ref<Picture> m_levelIcon;
};

}  // namespace qorv
