// Replaces the Facebook SDK. User 77 signs in with the token "t". API requests fail unless the test has set a response.
#pragma once

#include <map>

#include "engine/frame/MainThread.h"
#include "engine/view/Texture.h"
#include "services/login/providers/FacebookSDK.h"

namespace qorv {

// Creating the double installs it, so it has to exist before the FacebookSocial that is to use it.
struct FacebookDouble final : FacebookSDK {
  const Installation installed{*this};

  void Init(const std::string&, std::function<void()> a_onDone, std::function<void(bool)>) override {
    isInitialized = true;
    // The callback is posted instead of called, so the caller of Init gets control back before it
    // hears of the result.
    MainThread::Post(a_onDone);
  }
  bool IsInitialized() const override { return isInitialized; }
  bool IsLoggedIn() const override { return isLoggedIn; }
  std::string UserId() const override { return isLoggedIn ? "77" : ""; }
  std::string AccessToken() const override { return "t"; }
  void Login(const std::string&, Callback a_onDone) override {
    // Returning here leaves the login state as it was, besides withholding the callback.
    if (isSilent) return;
    // An error also ends an earlier login. The state changes at once, before the answer is
    // delivered.
    isLoggedIn = loginError.empty();
    Answer(a_onDone, {.Error = loginError, .Text = "", .Texture = {}});
  }
  void Logout() override { isLoggedIn = false; }
  void API(const std::string& a_path, const char* a_method, Callback a_onDone) override {
    asked.push_back(std::string(a_method) + " " + a_path);
    // The path must match exactly, including its query. The method is recorded but not compared,
    // so GET and DELETE for one path would get the same answer.
    const auto known = answers.find(a_path);
    const bool isKnown = known != answers.end();
    Answer(a_onDone, {.Error = isKnown ? "" : "404", .Text = isKnown ? known->second : "", .Texture = {}});
  }
  void Feed(const SocialFeedPost&, Callback a_onDone) override { Answer(a_onDone, {}); }
  void Send(const AppRequest& a_request, Callback a_onDone) override {
    sent.push_back(a_request);
    Answer(a_onDone, {.Error = "", .Text = "{}", .Texture = {}});
  }

  bool isInitialized = false;
  bool isLoggedIn = false;
  bool isSilent = false;  // the player has left the login screen: Login never calls back
  std::string loginError;
  std::map<std::string, std::string> answers;  // by path
  std::vector<std::string> asked;
  std::vector<AppRequest> sent;

 private:
  static void Answer(const Callback& a_onDone, const Result& a_result) {
    // Callback and result are captured by value because the caller's temporaries no longer exist
    // when the posted function runs.
    MainThread::Post([a_onDone, a_result] { a_onDone(a_result); });
  }
};

}  // namespace qorv
