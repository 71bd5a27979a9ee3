// Charges the player for what he does with his guild, once the server has done it.
#pragma once

#include <cstdint>

#include "foundation/Ref.h"

namespace qorv {

class GuildConfig;
class PayThroughTemplate;
class PurchaseInfo;

struct GuildConfigHelper {
  static void PurchaseCreateGuild(const GuildConfig& a_config);
  static void PurchaseUsurpGuildMasterNormal(const GuildConfig& a_config);
  // A part of the price in another resource.
  static void PurchaseUsurpGuildMasterPayThrough(const GuildConfig& a_config, const PayThroughTemplate& a_template,
                                                 int32_t a_primaryAmount, int32_t a_secondaryAmount);
  static void PurchaseChangeGuildBanner(const GuildConfig& a_config);
  static Ref<PurchaseInfo> CreateUsurpGuildMasterPurchaseInfo();
};

}  // namespace qorv
