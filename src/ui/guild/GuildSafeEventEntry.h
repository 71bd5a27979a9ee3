// In the list of live events: the safe that the player's guild fills together, and the time that is left for it.
#pragma once

#include "engine/scene/Component.h"

namespace qorv {

class Label;
class LocalizationText;
class Routine;

class GuildSafeEventEntry final : public Component {
  QORV_TYPE(GuildSafeEventEntry, Component)
 public:
  GuildSafeEventEntry();
  ~GuildSafeEventEntry() override;

  void OnClicked();  // says what it is about

  void OnEnabled() override;

 private:
  void UpdateTime();
  Routine UpdateTimeCR();

  // Set in the tree.
  Ref<Label> m_timeRemainingText;
  Ref<LocalizationText> m_guildSafeEventFloatText;
};

}  // namespace qorv
