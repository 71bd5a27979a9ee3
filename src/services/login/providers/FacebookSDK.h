// The functions of the Facebook SDK that the game uses. DesktopAccounts implements them for desktops; tests install
// their own implementation. Callbacks are never called before the function returns, and always on the main thread.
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
    std::string Error;  // empty on success
    std::string Text;
    Ref<qorv::Texture> Texture;
  };
  using Callback = std::function<void(const Result&)>;
  struct AppRequest {
    std::string message;
    std::string title;
    std::vector<std::string> to;       // empty: the player chooses the recipients
    std::vector<std::string> filters;  // "app_users" or "app_non_users"
  };

  static FacebookSDK& None();  // the implementation for desktops

  virtual ~FacebookSDK() = default;
  // a_onHideGame gets false when a screen of the SDK covers the game, and true when the game is visible again.
  virtual void Init(const std::string& a_appID, std::function<void()> a_onDone,
                    std::function<void(bool)> a_onHideGame) = 0;
  virtual bool IsInitialized() const = 0;
  virtual bool IsLoggedIn() const = 0;
  virtual std::string UserId() const = 0;  // empty if nobody is signed in
  virtual std::string AccessToken() const = 0;
  virtual void Login(const std::string& a_permissions, Callback a_onDone) = 0;
  // True while a question of Login is part of the game's own screen, so that it stays open while the game is paused.
  virtual bool IsAsking() const { return false; }
  virtual void Logout() = 0;
  // a_method is "GET" or "DELETE".
  virtual void API(const std::string& a_path, const char* a_method, Callback a_onDone) = 0;
  virtual void Feed(const SocialFeedPost& a_post, Callback a_onDone) = 0;
  virtual void Send(const AppRequest& a_request, Callback a_onDone) = 0;
};

}  // namespace qorv
