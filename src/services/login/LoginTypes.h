// The words that sign-in and player identity share: the ways in which a player can be known to the account service, and
// how an attempt to sign in ends.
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

// Tables with an entry for each provider have so many.
inline constexpr int32_t NUM_AUTHENTICATORS = 7;

// How strongly a provider may lead the account: the smallest leads.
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

// Which friends an invitation may go to: Users play already.
enum class InviteFilter : int32_t { All, Users, NonUsers };

enum class PlatformUserState : int32_t { Online, OnlineAndAway, OnlineAndBusy, Offline, Playing };

struct AuthenProvider_Extension {
  static ProviderKind GetAuthPriority(AuthenProvider a_providerID);
  // Signed in without the player's doing, and tried at a first start.
  static bool HasAutoSignIn(AuthenProvider a_providerID);
  // An account of another service, which the player links and unlinks.
  static bool IsConcreteAuthenticator(AuthenProvider a_providerID);
  // How services and stored lists name it: the member, or its number. Not by its description text.
  static std::optional<AuthenProvider> Parse(std::string_view a_text);
};

// What the account service calls a provider is its description text.
QORV_ENUM(AuthenProvider)
QORV_ENUM(ProviderKind)
QORV_ENUM(LoginResult)
QORV_ENUM(InviteFilter)
QORV_ENUM(PlatformUserState)

}  // namespace qorv
