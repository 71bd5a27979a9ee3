// The interface to the SDK of the attribution service. The SDK reports installations and events, and returns who has
// invited the player. This build does not contain it. AttributionStandIn takes its place: it records the calls, and
// responds like the SDK by sending messages to a scene object.
//
//   AttributionStandIn sdk;                   // in a test
//   sdk.conversionData = R"({"af_sub1": "baron", "af_sub2": "7"})";
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "foundation/Port.h"

namespace qorv {

class AttributionSdk : public PortOf<AttributionSdk> {
 public:
  using Values = std::vector<std::pair<std::string, std::string>>;

  virtual ~AttributionSdk() = default;

  virtual void SetCustomerUserID(const std::string& a_id) = 0;
  virtual void SetIsDebug(bool a_isDebug) = 0;
  virtual void SetKey(const std::string& a_key) = 0;
  virtual void SetOneLinkID(const std::string& a_id) = 0;
  virtual void SetAppID(const std::string& a_packageName) = 0;
  virtual void Start(const std::string& a_key) = 0;
  virtual void TrackRichEvent(const std::string& a_name, const Values& a_values) = 0;
  // The response is a call of "didReceiveConversionData" on the scene object with this name. Other responses are sent
  // to the same object.
  virtual void LoadConversionData(const std::string& a_callbackObject) = 0;
  virtual void GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel,
                                    const Values& a_parameters) = 0;
  virtual std::string GetAttributionID() = 0;  // of this installation

  static AttributionSdk& None();
};

class AttributionStandIn final : public AttributionSdk {
 public:
  struct RichEvent {
    std::string name;
    Values values;
  };

  void SetCustomerUserID(const std::string& a_id) override { customerID = a_id; }
  void SetIsDebug(bool a_isDebug) override { isDebug = a_isDebug; }
  void SetKey(const std::string& a_key) override { key = a_key; }
  void SetOneLinkID(const std::string& a_id) override { oneLinkID = a_id; }
  void SetAppID(const std::string& a_packageName) override { appID = a_packageName; }
  void Start(const std::string& a_key) override;
  void TrackRichEvent(const std::string& a_name, const Values& a_values) override {
    events.push_back({a_name, a_values});
  }
  void LoadConversionData(const std::string& a_callbackObject) override;
  void GenerateTrackingLink(const std::string& a_campaign, const std::string& a_channel,
                            const Values& a_parameters) override;
  std::string GetAttributionID() override { return "desktop"; }

  std::string customerID;
  bool isDebug = false;
  std::string key;
  std::string oneLinkID;
  std::string appID;
  int starts = 0;
  std::vector<RichEvent> events;
  std::string conversionData;  // the data that the service returns about this installation; empty: no response
  std::string launchData;      // about the link that has opened the game

 private:
  std::string m_callbackObject;
  const Installation m_installation{*this};
};

}  // namespace qorv
