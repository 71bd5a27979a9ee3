// A combat power in a battle, at the level of the units that carry it. It can be used while a carrier is alive and the
// cooldown is over.
#pragma once

#include <cstdint>
#include <vector>

#include "simulation/combat/powers/ICooldownHandler.h"

namespace qorv {

class CombatEffectLevelData;
class CombatEffectParticipant;
class CombatPowerModification;
class CombatPowerTemplate;
class CombatResultTargetData;
class CooldownInfo;
class TargetPositionData;

class CombatPower : public Object {
  QORV_TYPE(CombatPower, Object)
 public:
  using Sources = ICooldownHandler::Sources;
  using CooldownModifier = ICooldownHandler::Modifier;

  // Where the target indicator is displayed while the player aims.
  enum class AttachRule : int32_t { CenterOnUser, InFrontOfUser, Disconnected };
  struct Indicator {
    bool isRectangle = false;
    float radius = 0;
    float width = 0;
    float length = 0;
  };

  CombatPower(Ref<CombatPowerTemplate> a_template, int32_t a_unitLevel);
  ~CombatPower() override;

  Ref<CombatPowerTemplate> Template;
  int32_t Level() const { return m_baseLevel; }
  int32_t GetLevelIndex() const { return m_baseLevel - 1; }
  CooldownInfo* GetCooldownInfo() const;  // of the closest defined level; null if there is none
  ICooldownHandler* ReadyHandler() const { return m_readyHandler.Get(); }

  void OnCombatStart(CombatManager& a_combat);
  void OnCombatEnd(CombatManager& a_combat);
  void LogicUpdate();

  bool IsReady() const { return m_readyHandler->IsReady(); }
  FixedValue Progress() const { return m_readyHandler->Progress(); }
  bool HasSources() const { return !m_abilitySources.empty(); }
  const Sources& AbilitySources() const { return m_abilitySources; }
  void AddSourceToAbility(TargetableInstance& a_source);  // ignored if the unit is dead
  void ClearSources();

  // a_position may be null for powers that are not aimed. These functions do not check IsReady().
  void ActivatePower(CombatManager& a_combat, Ref<TargetPositionData> a_position);
  void PreviewPower(CombatManager& a_combat, Ref<TargetPositionData> a_position);  // shows the targets it would hit

  int32_t ScalingMax() const;
  int32_t ScalingMax(const CombatEffectLevelData& a_levelData) const;
  void InitializeModifierData(CombatEffectParticipant& a_participant, int32_t a_scalingMax, int32_t a_sourceCount);
  std::vector<Indicator> TargetIndicators(CombatManager& a_combat) const;
  AttachRule GetAttatchRule() const;

  void AddPowerModification(Ref<CombatPowerModification> a_modification);
  void ClearPowerModifications();
  ScalableIntPropertyModifier& AbilityPowerModifier() const { return *m_abilityPowerModifier; }
  ScalableFixedValuePropertyModifier& RadiusModifier() const { return *m_radiusModifier; }
  void AddCooldownPercentModifier(const CooldownModifier& a_modifier) {
    m_readyHandler->AddPercentModifier(a_modifier);
  }
  void RemoveCooldownPercentModifier(const CooldownModifier& a_modifier) {
    m_readyHandler->RemovePercentModifier(a_modifier);
  }
  void AddCooldownFlatModifier(const CooldownModifier& a_modifier) { m_readyHandler->AddFlatModifier(a_modifier); }
  void RemoveCooldownFlatModifier(const CooldownModifier& a_modifier) {
    m_readyHandler->RemoveFlatModifier(a_modifier);
  }
  int32_t ModifyPresentationID(int32_t a_id) { return a_id + 1; }

 private:
  size_t UseCount() const;  // number of carriers that use the power, for powers that are used once per carrier
  void ActivateOnce(CombatManager& a_combat, const CombatEffectLevelData& a_levelData,
                    const Ref<TargetPositionData>& a_position);
  void ActivateForEachSource(CombatManager& a_combat, const CombatEffectLevelData& a_levelData,
                             const TargetPositionData* a_position);
  void Aim(CombatEffectParticipant& a_participant, CombatResultTargetData& a_target,
           const TargetPositionData* a_position) const;
  void AddTint(CombatEffectParticipant& a_participant) const;
  void Play(CombatEffectParticipant& a_participant, const CombatEffectLevelData& a_levelData) const;

  int32_t m_baseLevel;
  Ref<ICooldownHandler> m_readyHandler;
  Sources m_abilitySources;
  std::vector<Ref<CombatPowerModification>> m_modifications;
  Ref<ScalableIntPropertyModifier> m_abilityPowerModifier;
  Ref<ScalableFixedValuePropertyModifier> m_radiusModifier;
};

}  // namespace qorv
