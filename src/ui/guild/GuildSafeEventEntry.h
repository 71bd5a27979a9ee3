// The guild safe in the list of live events, with the remaining time.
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

  void OnClicked();  // explains the event

  void OnEnabled() override;

 private:
  void UpdateTime();
  Routine UpdateTimeCR();

  // Set by the .tree file.
  Ref<Label> m_timeRemainingText;
  Ref<LocalizationText> m_guildSafeEventFloatText;
};

}  // namespace qorv
