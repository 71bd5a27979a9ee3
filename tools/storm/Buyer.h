// The client in its own process, as a player uses it: he starts it, waits until all is cleared up, and does one deed.
#pragma once

#include <cstdint>
#include <functional>
#include <random>

#include "Deed.h"

namespace qorv {

class Buyer {
 public:
  explicit Buyer(uint32_t a_seed) : m_random(a_seed) {}

  [[noreturn]] void Live(Deed a_deed);  // until he is killed

  // That the device's store has sold, and the game not yet taken.
  static int CountSold();

 private:
  bool Start();
  static void Settle();

  // --- Deeds: each prepares all, begins, and asks for it ---
  void Do(Deed a_deed);
  static void Begin();
  void BuyMoney();
  static void BuyArticle(const char* a_sku, int a_times);
  void BuyTokens(int a_times);
  void BuyCrystal();
  void BuyMeteor();
  static void CollectMail();
  static void CollectGift();
  static void AskForTokens();
  static void GiveTokens(int a_times);

  // Frames in which the network takes its time, as on a device.
  static void Run(double a_realSeconds, const std::function<bool()>& a_isDone = nullptr);

  template <class T>
  const T& Any(const std::vector<T>& a_list) {
    return a_list[m_random() % a_list.size()];
  }

  std::mt19937 m_random;
};

}  // namespace qorv
