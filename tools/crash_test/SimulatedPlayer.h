// Runs the client in its own process like a player: starts it, waits until earlier purchases are complete, and performs
// one action.
#pragma once

#include <cstdint>
#include <functional>
#include <random>

#include "driver/screens/SeenScreen.h"
#include "tools/crash_test/PlayerAction.h"

namespace qorv {

class SimulatedPlayer {
 public:
  explicit SimulatedPlayer(uint32_t a_seed) : m_random(a_seed) {}

  [[noreturn]] void Run(PlayerAction a_action);  // until the process is killed

  // Returns the number of purchases from the device's store that the game has not processed yet.
  static int CountUnprocessedPurchases();

 private:
  bool Start();
  static void Settle();
  static SeenScreen MessageBox();  // its IsOpen() is false if there is none

  // --- Actions: each one prepares everything, calls WaitForStart, and sends its requests ---
  void Perform(PlayerAction a_action);
  static void WaitForStart();
  void BuyMoney();
  static void BuyItem(const char* a_sku, int a_times);
  void BuyTokens(int a_times);
  void BuyCrystal();
  void BuyMeteor();
  static void CollectMail();
  static void CollectGift();
  static void RequestTokens();
  static void DonateTokens(int a_times);

  // Runs frames in real time, so that requests take as long as on a device.
  static void RunFrames(double a_realSeconds, const std::function<bool()>& a_isDone = nullptr);

  template <class T>
  const T& PickRandom(const std::vector<T>& a_list) {
    return a_list[m_random() % a_list.size()];
  }

  std::mt19937 m_random;
};

}  // namespace qorv
