// Enumerations for logins: the login providers, their priorities, and the results of a login.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "foundation/Object.h"

namespace qorv {

enum class AuthenProvider : int32_t {
  AP_UNSUPPORTED = -1,
  AP_ANON,
  AP_FELDERWYN,
  AP_GOOGLE_PLAY,
  AP_GAME_CENTER,
  AP_FACEBOOK,
  AP_UNSUBSCRIBED,
  AP_STEAM
};

// The size of arrays with one entry for each provider.
inline constexpr int32_t NUM_AUTHENTICATORS = 7;

// The priority of a provider when the master provider of a login is chosen. The smallest value wins.
enum class ProviderKind : uint8_t {
  PreferredProvider,
  PrimaryProvider,
  SecondaryProvider,
  NoProvider,
  UnknownProvider
};

enum class LoginResult : int32_t {
  LR_OK,
  LR_NETWORK_UNAVAILABLE,
  LR_LOGIN_REQUIRED,
  LR_CONNECTING,
  LR_BANNED,
  LR_DISABLED_CID,
  LR_QUARANTINED,
  LR_FAIL,
  LR_CANCELED,
  LR_INTERNAL_ERROR,
  LR_UNKNOWN_ERROR,
  LR_INVALID_CID,
  LR_CLIENT_OUT_OF_DATE,
  LR_DATA_OUT_OF_DATE,
  LR_AUTHENTICATOR_IN_USE,
  LR_DISABLED_PROFILE,
  LR_AUTHENTICATOR_DISABLED
};

// Users are friends who already play the game.
enum class InviteFilter : int32_t { All, Users, NonUsers };

enum class PlatformUserState : int32_t { Online, OnlineAndAway, OnlineAndBusy, Offline, Playing };

struct AuthenProvider_Extension {
  static ProviderKind GetAuthPriority(AuthenProvider a_providerID);
  // True if the provider needs no action of the player. Such providers are tried on the first start.
  static bool HasAutoSignIn(AuthenProvider a_providerID);
  // True for accounts of other services, which the player can link and unlink.
  static bool IsConcreteAuthenticator(AuthenProvider a_providerID);
  // Parses the name or the number of a member, as in responses and stored lists. Does not accept the description text.
  static std::optional<AuthenProvider> Parse(std::string_view a_text);
};

// The description text of a provider is its name at the account service.
QORV_ENUM(AuthenProvider)
QORV_ENUM(ProviderKind)
QORV_ENUM(LoginResult)
QORV_ENUM(InviteFilter)
QORV_ENUM(PlatformUserState)

}  // namespace qorv
