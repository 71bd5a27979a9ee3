#include "services/login/LoginTypes.h"

#include "foundation/types/Describe.h"

namespace qorv {

QORV_DESCRIBE_ENUM(AuthenProvider) {
  type.Member("AP_UNSUPPORTED", AuthenProvider::AP_UNSUPPORTED).Text("UNSUPPORTED");
  type.Member("AP_ANON", AuthenProvider::AP_ANON).Text("ANONYMOUS");
  type.Member("AP_FELDERWYN", AuthenProvider::AP_FELDERWYN).Text("FELDERWYN");
  type.Member("AP_GOOGLE_PLAY", AuthenProvider::AP_GOOGLE_PLAY).Text("GOOGLE");
  type.Member("AP_GAME_CENTER", AuthenProvider::AP_GAME_CENTER).Text("APPLE_GAME_CENTER");
  type.Member("AP_FACEBOOK", AuthenProvider::AP_FACEBOOK).Text("FACEBOOK");
  type.Member("AP_UNSUBSCRIBED", AuthenProvider::AP_UNSUBSCRIBED).Text("UNSUBSCRIBED");
  type.Member("AP_STEAM", AuthenProvider::AP_STEAM).Text("STEAM");
}

QORV_DESCRIBE_ENUM(ProviderKind) {
  QORV_MEMBERS(ProviderKind, PreferredProvider, PrimaryProvider, SecondaryProvider, NoProvider, UnknownProvider);
}

QORV_DESCRIBE_ENUM(LoginResult) {
  QORV_MEMBERS(LoginResult, LR_OK, LR_NETWORK_UNAVAILABLE, LR_LOGIN_REQUIRED, LR_CONNECTING, LR_BANNED, LR_DISABLED_CID,
               LR_QUARANTINED, LR_FAIL, LR_CANCELED, LR_INTERNAL_ERROR, LR_UNKNOWN_ERROR, LR_INVALID_CID,
               LR_CLIENT_OUT_OF_DATE, LR_DATA_OUT_OF_DATE, LR_AUTHENTICATOR_IN_USE, LR_DISABLED_PROFILE,
               LR_AUTHENTICATOR_DISABLED);
}

QORV_DESCRIBE_ENUM(InviteFilter) {
  QORV_MEMBERS(InviteFilter, All, Users, NonUsers);
}

QORV_DESCRIBE_ENUM(PlatformUserState) {
  QORV_MEMBERS(PlatformUserState, Online, OnlineAndAway, OnlineAndBusy, Offline, Playing);
}

ProviderKind AuthenProvider_Extension::GetAuthPriority(AuthenProvider a_providerID) {
  switch (a_providerID) {
    case AuthenProvider::AP_FELDERWYN:
      return ProviderKind::PreferredProvider;
    case AuthenProvider::AP_GOOGLE_PLAY:
    case AuthenProvider::AP_GAME_CENTER:
    case AuthenProvider::AP_STEAM:
      return ProviderKind::PrimaryProvider;
    case AuthenProvider::AP_FACEBOOK:
    case AuthenProvider::AP_UNSUBSCRIBED:
      return ProviderKind::SecondaryProvider;
    case AuthenProvider::AP_ANON:
      return ProviderKind::NoProvider;
    default:
      return ProviderKind::UnknownProvider;
  }
}

bool AuthenProvider_Extension::HasAutoSignIn(AuthenProvider a_providerID) {
  return a_providerID == AuthenProvider::AP_ANON || a_providerID == AuthenProvider::AP_GOOGLE_PLAY ||
         a_providerID == AuthenProvider::AP_GAME_CENTER;
}

bool AuthenProvider_Extension::IsConcreteAuthenticator(AuthenProvider a_providerID) {
  return a_providerID > AuthenProvider::AP_ANON;
}

std::optional<AuthenProvider> AuthenProvider_Extension::Parse(std::string_view a_text) {
  for (const EnumMember& member : TypeOf<AuthenProvider>().Members()) {
    if (a_text == member.name || a_text == std::to_string(member.value)) {
      return static_cast<AuthenProvider>(member.value);
    }
  }
  return std::nullopt;
}

}  // namespace qorv
