// What the game uses of the social network's own library. DesktopAccounts stands in for it; tests install their own.
// Every answer arrives on the main thread, after the call.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "foundation/Port.h"
#include "foundation/Ref.h"

namespace qorv {

class Texture;
struct SocialFeedPost;

class FacebookSDK : public PortOf<FacebookSDK> {
 public:
  struct Result {
    std::string Error;  // empty: it went well
    std::string Text;
    Ref<qorv::Texture> Texture;
  };
  using Callback = std::function<void(const Result&)>;
  struct AppRequest {
    std::string message;
    std::string title;
    std::vector<std::string> to;       // empty: the player chooses
    std::vector<std::string> filters;  // "app_users", "app_non_users"
  };

  static FacebookSDK& None();  // that of the desktop

  virtual ~FacebookSDK() = default;
  // Screens of the network may cover the game: a_onHideGame is told whether it can be seen.
  virtual void Init(const std::string& a_appID, std::function<void()> a_onDone,
                    std::function<void(bool)> a_onHideGame) = 0;
  virtual bool IsInitialized() const = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual std::string UserId() const = 0;  // empty when nobody is signed in
  virtual std::string AccessToken() const = 0;
  virtual void Login(const std::string& a_permissions, Callback a_onDone) = 0;
  virtual void Logout() = 0;
  // "GET" or "DELETE".
  virtual void API(const std::string& a_path, const char* a_method, Callback a_onDone) = 0;
  virtual void Feed(const SocialFeedPost& a_post, Callback a_onDone) = 0;
  virtual void Send(const AppRequest& a_request, Callback a_onDone) = 0;
};

}  // namespace qorv
