// An attack on the player's town in the defence log: the attacker and the units, the result, and the attacker's
// message. The player can watch the replay or take revenge from here.
#pragma once

#include <string>
#include <vector>

#include "engine/routines/Routine.h"
#include "engine/scene/Component.h"
#include "engine/view/Color32.h"
#include "foundation/events/Event.h"

namespace qorv {

class BattleRecordPvP;
class GuildInfo;
class ImageSwapper;
class Label;
class LocalizedText;
class LogSubSystem;
class Picture;
class RankIconPanel;
class TexturePicture;

// Units of one kind that the attacker used.
class DefenseLogUnitEntry final : public Component {
  QORV_TYPE(DefenseLogUnitEntry, Component)
 public:
  DefenseLogUnitEntry();
  ~DefenseLogUnitEntry() override;

  void SetupUnitRecord(int32_t a_unitTemplateID, int32_t a_level, int32_t a_deathCount);

 private:
  // Set by the .tree file.
  Ref<Picture> m_unitImage;
  Ref<Label> m_lvlTxt;
  Ref<Picture> m_lvlImage;  // may be null
  Ref<Label> m_deathCount;
};

class DefenseLogEntry final : public Component {
  QORV_TYPE(DefenseLogEntry, Component)
 public:
  static LogSubSystem& SubSys;

  DefenseLogEntry();
  ~DefenseLogEntry() override;

  Event<> ClosePanel;
  Event<DefenseLogEntry*> Removed;
  bool CanInteractWithButtons = false;

  // Returns null if the record cannot be displayed.
  SceneObject* CreateRecord(Ref<BattleRecordPvP> a_record);
  void ShowTimeSinceAttack();
  void ShowAttackerMessage();
  const Ref<BattleRecordPvP>& Record() const { return m_record; }
  double GetSecondsSinceAttack() const;
  bool OffersRevenge() const;

  void WatchButtonClicked();
  void RevengeButtonClicked();
  void RemoveButtonClicked();
  void CollectButtonClicked();

 private:
  bool CanShow() const;
  void ShowButtons();
  void ShowOpponent();
  void ShowGuild(const Ref<GuildInfo>& a_guild);
  void ShowBattle();
  void ShowUnits();
  void ShowELOChange();
  static Routine WatchCR(Ref<DefenseLogEntry> a_self, Ref<BattleRecordPvP> a_record);
  static void StartReplay(const Ref<BattleRecordPvP>& a_record);

  // Set by the .tree file.
  Ref<Label> m_timeSinceAttack;
  Ref<Label> m_opponentLvlTxt;
  Ref<Label> m_opponentNameTxt;
  Ref<Label> m_opponentELOTxt;
  Ref<RankIconPanel> m_opponentRankView;
  std::vector<Ref<DefenseLogUnitEntry>> m_unitsUsed;
  Ref<Label> m_timeRemainingTxt;
  Ref<Label> m_damageTxt;
  Ref<ImageSwapper> m_Star01;
  Ref<ImageSwapper> m_Star02;
  Ref<ImageSwapper> m_Star03;
  Ref<Label> m_playerELOAdjustedTxt;
  Ref<SceneObject> m_CollectButtonGO;
  Ref<SceneObject> m_RemoveButtonGO;
  Ref<SceneObject> m_RevengeButtonGO;
  Ref<SceneObject> m_isEqualGO;  // active if the attacker is not much stronger; a tutorial points to it
  Ref<SceneObject> m_WatchButtonGO;
  Ref<SceneObject> m_ReWatchButtonGO;
  Ref<SceneObject> m_contentParent;
  Ref<SceneObject> m_isNewGO;
  Ref<SceneObject> m_unknownObject;  // replaces the content if the record cannot be displayed
  Ref<Label> m_guildName;
  Ref<TexturePicture> m_guildIcon;
  Ref<LocalizedText> m_pvpMessageText;
  Color32 ELOIncreaseColor{8, 255, 0};
  Color32 ELODecreaseColor{255, 0, 0};

  Ref<BattleRecordPvP> m_record;
  bool defenderWon = false;
  bool m_isRemoved = false;
};

}  // namespace qorv
