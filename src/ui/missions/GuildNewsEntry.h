// In the newspaper: what the guild has for the player, by kind: its safe, his own safe there, tokens to ask for, or a
// guild to join.
#pragma once

#include "engine/routines/Routine.h"
#include "ui/missions/NewspaperEntry.h"

namespace qorv {

class GuildSafe;
class GuildSafePackage;
class Label;
class Picture;

class GuildNewsEntry final : public NewspaperEntry {
  QORV_TYPE(GuildNewsEntry, NewspaperEntry)
 public:
  enum class EntryType : int32_t { GuildSafe, PlayerSafe, Donation, Join };

  GuildNewsEntry();
  ~GuildNewsEntry() override;

  bool Init() override;
  void OnClicked() override;
  bool SetupActiveGuildSafe();
  bool SetupPlayerGuildSafe();
  bool SetupDonations();
  bool SetupJoinGuild();
  void UpdateTime();

  void OnEnabled() override;

 private:
  const qorv::GuildSafe* RunningSafe() const;  // none when its time is up, too
  Routine UpdateTimeCR();

  // Set in the tree; each may be missing.
  GuildNewsEntry::EntryType m_entryType = EntryType::GuildSafe;
  Ref<Label> m_safeProgressTxt;
  Ref<Label> m_timeLeftTxt;
  Ref<Picture> m_progressBar;

  Ref<GuildSafePackage> m_guildSafePkg;
  RoutineHandle m_timeCR;
};
QORV_ENUM(GuildNewsEntry::EntryType)

}  // namespace qorv
