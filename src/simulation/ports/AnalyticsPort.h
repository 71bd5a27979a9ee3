// What the simulation reports for the analytics of battles, one function for each event. Every one does nothing unless
// the analytics give it a body.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace qorv {

class BuildingInstance;
class CitizenInstance;
class Currency;
class Decimal;
class PurchaseInfo;

// A unit is fit again before its time.
struct IrradiationRemoval {
  int32_t exhaustionID = 0;
  int32_t townLevel = 0;
  int32_t unitID = 0;
  int32_t unitLevel = 0;
  int32_t fitUnits = 0;
  int32_t exhaustedUnits = 0;
  int32_t tp = -1;           // the balance; -1: nothing was paid
  int32_t secondsLeft = -1;  // -1: it would not have ended by itself
};

class AnalyticsPort {
 public:
  virtual ~AnalyticsPort() = default;

  virtual void UnitCleansed(const IrradiationRemoval& /*a_report*/) {}

  virtual void BatteryLevel(const std::string& /*a_occasion*/) {}

  virtual void BattleStart() {}
  virtual void RegisterTower(BuildingInstance& /*a_tower*/) {}  // that it has to do with
  virtual void UnitDeployed(CitizenInstance& /*a_citizen*/) {}
  // Around each tick of a recorded battle.
  virtual void TickStart() {}
  virtual void TickEnd() {}

  virtual void TowerEngaged(BuildingInstance& /*a_tower*/) {}
  virtual void TowerDestroyed(BuildingInstance& /*a_tower*/) {}
  virtual void FodderEngaged() {}
  virtual void FodderChanged() {}  // another look was chosen
  virtual void InvokePower(CitizenInstance& /*a_citizen*/) {}
  virtual void InflictDamage(CitizenInstance& /*a_citizen*/, int32_t /*a_damage*/) {}
  // By what a unit of that template has brought.
  virtual void TryLogExternalDamage(int32_t /*a_parentTemplateID*/, int32_t /*a_damage*/) {}

  virtual void TownXpGain(int32_t /*a_source*/, int32_t /*a_amount*/) {}

  // A citizen or tower has the tokens for its next level.
  virtual void TokenUpgradeReady(int32_t /*a_templateID*/, int32_t /*a_nextLevel*/) {}
  virtual void TokenUpgraded(int32_t /*a_templateID*/, int32_t /*a_level*/) {}
  virtual void PostMarketingEvent(const std::string& /*a_name*/, const std::vector<int32_t>& /*a_arguments*/) {}
  virtual void CheckForDMOffers() {}

  // Crystals, by the ids of their attributes; 0 for none.
  virtual void ArtifactAcquiredEvent(int32_t /*a_id*/) {}
  virtual void ArtifactRemovedEvent(int32_t /*a_id*/, int32_t /*a_dustBefore*/, int32_t /*a_level*/) {}
  virtual void ArtifactInventoryFull(int32_t /*a_capacity*/) {}
  virtual void ArtifactSlot(int32_t /*a_ownerTemplateID*/, int32_t /*a_newID*/, int32_t /*a_oldID*/) {}
  virtual void ArtifactUpgrade(int32_t /*a_id*/, int32_t /*a_balance*/, bool /*a_success*/, int32_t /*a_level*/) {}

  virtual void CurrencyChanged(Currency& /*a_currency*/, const Decimal& /*a_change*/, const PurchaseInfo& /*a_info*/,
                               int32_t /*a_gameLevel*/) {}

  virtual void SafeOpen(int32_t /*a_templateID*/, int32_t /*a_secondsSkipped*/, int32_t /*a_secondsWaited*/) {}
  virtual void RareSafeAwarded() {}  // a moment to ask for a rating
  virtual void EventThresholdReached(int32_t /*a_eventID*/, int32_t /*a_barID*/, int32_t /*a_number*/) {}
  virtual void RegisterForPushNotifications() {}

  static AnalyticsPort& Installed();  // never none
  static void Install(AnalyticsPort* a_port);
};

}  // namespace qorv
