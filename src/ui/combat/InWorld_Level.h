// The level of a defence building, displayed over it while the player scouts. It disappears when the attack starts.
#pragma once

#include "engine/scene/Component.h"
#include "foundation/math/Vectors.h"
#include "foundation/types/Enums.h"

namespace qorv {

class Animator;
class Label;
class Picture;

// The colour of tokens and levels of this rarity. White if the settings are missing.
Color RarityTint(Enums::RARITY a_rarity);

class InWorld_Level final : public Component {
  QORV_TYPE(InWorld_Level, Component)
 public:
  void Init(int32_t a_level, Enums::RARITY a_rarity, SceneObject* a_follow);
  void AnimateAwayAndDestroy();  // destroyed at the end of the animation clip

  // Called at the end of the animation clip.
  void Animator_OnGone();

  void OnLateFrame() override;

 private:
  Ref<Picture> m_levelPanel;
  Ref<Label> m_levelText;
  Ref<Animator> m_animator;
  Ref<SceneObject> m_followTransform;
};

// A plate with the number of a level, used by health bars and name plates.
class LevelUpPlateUI final : public Component {
  QORV_TYPE(LevelUpPlateUI, Component)
 public:
  void SetLevelDisplay(int32_t a_level, Enums::RARITY a_rarity);

 private:
  Ref<Label> m_levelNumber;
  Ref<Picture> m_levelIcon;
};

}  // namespace qorv
