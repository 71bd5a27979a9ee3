// Commands for the weekly safe of the player's guild, and for tokens that its members give to each other.
#pragma once

#include <cstdint>
#include <string>

#include "foundation/Ref.h"

namespace qorv {

class GuildSafeCommands final : public Object {
  QORV_TYPE(GuildSafeCommands, Object)
 public:
  // --- Guild safe. Times are in minutes ---
  static void StartGuildSafeEvent(int32_t a_length);
  static void SetGuildSafeTimeRemaining(int32_t a_length);
  static void AddStarsToGuildSafe(int32_t a_amount);
  static void SetGuildSafeInactive(int32_t a_length);

  // --- Tokens ---
  static void RequestTokens(int32_t a_templateID, int32_t a_amount);
  static void DonateTokens(const std::string& a_requestID, int32_t a_amount);
  static void CompleteTokenActionDelay();  // allows new members to request tokens immediately
  static void ResetTokenRequestTime();
  static void DismissTokenRequest();
};

}  // namespace qorv
