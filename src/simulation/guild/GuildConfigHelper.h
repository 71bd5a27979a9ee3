// Charges the player for guild actions. Call these after the server has confirmed the action.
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
  // Pays a part of the price in a second resource.
  static void PurchaseUsurpGuildMasterPayThrough(const GuildConfig& a_config, const PayThroughTemplate& a_template,
                                                 int32_t a_primaryAmount, int32_t a_secondaryAmount);
  static void PurchaseChangeGuildBanner(const GuildConfig& a_config);
  static Ref<PurchaseInfo> CreateUsurpGuildMasterPurchaseInfo();
};

}  // namespace qorv
