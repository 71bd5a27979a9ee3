// Commands that unlock safes, put them into the locksmith, and open them: one, a few, or as many as it takes to see
// what they give.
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
  static void UnlockSafe();  // those that are unlocking
  static void AddAndOpenSafe(int32_t a_id, int32_t a_amount);
  // Says what they gave together, and writes it to "LootLog.txt" among the program's files.
  static void OpenAlotOfSafes(int32_t a_amount);
  // The handler gets none when the server gave nothing.
  static void Open(int32_t a_id, const std::function<void(const LootTableRewards*)>& a_onRewards);
  static void AddSafe(int32_t a_id);
  static void GetSurvivalSafe();
  static void GetSafeReport(int32_t a_safeID, int32_t a_pvpRank);

 private:
  static Routine OpenAlotOfSafes(int32_t a_common, int32_t a_rare, int32_t a_bigRare, int32_t a_epic, int32_t a_total);
};

}  // namespace qorv
