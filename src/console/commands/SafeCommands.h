// Commands that unlock safes, add them to the locksmith and open them, also in large numbers to check their rewards.
#pragma once

#include <cstdint>
#include <functional>

#include "foundation/Ref.h"

namespace qorv {

class LootTableRewards;
class Routine;

class SafeCommands final : public Object {
  QORV_TYPE(SafeCommands, Object)
 public:
  static void UnlockSafe();  // all safes that are being unlocked
  static void AddAndOpenSafe(int32_t a_id, int32_t a_amount);
  // Prints the sum of all rewards, and writes it to the file "LootLog.txt" in Folders::Files().
  static void OpenAlotOfSafes(int32_t a_amount);
  // Calls a_onRewards with null if the server has returned no rewards.
  static void Open(int32_t a_id, const std::function<void(const LootTableRewards*)>& a_onRewards);
  static void AddSafe(int32_t a_id);
  static void GetSurvivalSafe();
  static void GetSafeReport(int32_t a_safeID, int32_t a_pvpRank);

 private:
  static Routine OpenAlotOfSafes(int32_t a_common, int32_t a_rare, int32_t a_bigRare, int32_t a_epic, int32_t a_total);
};

}  // namespace qorv
