// Applies the bonus of a crystal set in battle, for all units of one template. Subscribes to the battle event that
// triggers the set.
#pragma once

#include <cstdint>
#include <vector>

#include "foundation/Ref.h"

namespace qorv {

class CombatEffectParticipant;
class CombatManager;
class CrystalSetEffectData;
class CrystalSetTemplate;
class ICombatPreloader;
class TargetableInstance;

class CrystalSetResultHandler : public Object {
  QORV_TYPE(CrystalSetResultHandler, Object)
 public:
  // Join subscribes to battle events, CleanUp unsubscribes.
  class CrystalSetListener : public Object {
    QORV_TYPE(CrystalSetListener, Object)
   public:
    ~CrystalSetListener() override;
    virtual void Join(CombatManager& a_combatManager) = 0;
    virtual void CleanUp(CombatManager& a_combatManager) = 0;

    Ref<CrystalSetEffectData> m_setEffectData;
    int32_t m_ownerTemplateID = 0;
    int32_t CombatIconTID = 0;

   protected:
    // Always draws one random number, regardless of the chance.
    void RunEffects(CombatEffectParticipant& a_participant);
    void RunEffects(CombatEffectParticipant& a_event, TargetableInstance* a_target, TargetableInstance* a_source);
    bool IsTargetValid(TargetableInstance* a_instance) const;  // true for units of the owner's template
  };

  CrystalSetResultHandler(Ref<CrystalSetTemplate> a_template, int32_t a_ownerTemplateID);
  ~CrystalSetResultHandler() override;

  void Initialize(CombatManager& a_combatManager);
  void CleanUp(CombatManager& a_combatManager);
  void GatherPreloadStats(ICombatPreloader& a_preloader);

  int32_t SetPieceCount = 1;

 private:
  Ref<CrystalSetListener> CreateListener() const;  // null if nothing triggers the set

  Ref<CrystalSetTemplate> m_crystalTemplate;
  Ref<CrystalSetListener> m_setListener;
  int32_t m_ownerTemplateID;
};

}  // namespace qorv
