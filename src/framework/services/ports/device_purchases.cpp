#include "framework/services/ports/device_purchases.h"

#include <algorithm>
#include <filesystem>
#include <random>

#include "base/digest.h"
#include "base/format.h"
#include "base/json.h"
#include "base/number_text.h"
#include "base/text.h"
#include "framework/services/device/device_locale.h"
#include "framework/services/ports/recording_services.h"
#include "framework/services/storage/file_storage.h"
#include "platform/device/host.h"
#include "platform/device/log.h"

namespace Ostrel::Vantic::Ports {
namespace {

constexpr std::string_view kPendingFile = "store/pending_purchases";
constexpr std::string_view kKeyFile = "store/key";
constexpr int kKeyLetterCount = 40;

// A purchase that hasn't been confirmed yet, as the store saves it.
struct PendingPurchase {
  std::string ProductId;
  std::string TransactionId;
  std::string Receipt;
  RECORD(ProductId, TransactionId, Receipt);
};
using PendingPurchases = std::vector<PendingPurchase>;

FileStorage Files() {
  return FileStorage(Platform::Host::Current().Device().PersistentDataFolder);
}

// Throws std::filesystem::filesystem_error if the file can't be read now. If its content is
// damaged, returns an empty list, because otherwise the player could never buy anything again.
PendingPurchases LoadPending() {
  FileStorage files = Files();
  if (!files.FileExists(kPendingFile)) return {};
  const auto bytes = files.LoadFile(kPendingFile);
  try {
    return Base::FromJson<PendingPurchases>(std::string(bytes.begin(), bytes.end()));
  } catch (const Base::JsonError& error) {
    Platform::Log::Warning(std::string("The store's list of purchases is damaged: ") +
                           error.what());
    return {};
  }
}

void SavePending(const PendingPurchases& pending) {
  Files().SaveFile(kPendingFile, Base::ToJson(pending), Safety::PowerCut);
}

// Formats the price for the player's language.
std::string PriceText(const std::string& price) {
  const std::string separator =
      DeviceLocale(nullptr, Platform::Host::Current().Device()).DecimalSeparator();
  return separator == "." ? "€" + price : Base::ReplaceAll(price, ".", separator) + "\u00A0€";
}

// The last number in a product's id determines the price: 5 means 4.99.
PlatformProduct MakeProduct(const ProductDefinition& definition) {
  const std::string& id = definition.Id;
  const int number =
      Base::ParseWhole<int>(id.substr(id.find_last_not_of("0123456789") + 1)).value_or(1);
  const std::string price = Base::Format("{0}.99", number - 1);
  return {.Definition = definition,
          .LocalizedTitle = id,
          .LocalizedDescription = id,
          .LocalizedPriceText = PriceText(price),
          .LocalizedPrice = Base::Decimal::Parse(price).value(),
          .IsoCurrencyCode = "EUR"};
}

// Returns a receipt in the platform's format, with JSON texts as strings inside other JSON texts.
std::string MakeReceipt(const std::string& productId, const std::string& transactionId,
                        const std::string& payload) {
  const auto object = [](std::initializer_list<std::pair<std::string_view, std::string>> members) {
    Base::JsonWriter writer;
    writer.BeginObject();
    for (const auto& [name, value] : members)
      writer.Member(name, value);
    writer.EndObject();
    return writer.Take();
  };
  Base::JsonWriter data;
  data.BeginObject();
  data.Member("orderId", transactionId);
  data.Member("productId", productId);
  data.Member("purchaseTime", Platform::Host::Current().Clock().UnixSeconds() * 1000);
  data.Member("purchaseToken", DevicePurchases::Tokens().Make({transactionId, productId}, payload));
  data.Member("developerPayload", payload);
  data.EndObject();
  return object({{"Store", "GooglePlay"},
                 {"TransactionID", transactionId},
                 {"Payload", object({{"json", data.Take()}, {"signature", "recorded"}})}});
}

// Returns the text to sign, which is different for each order.
std::string SignedText(const PurchaseTokens::Order& order, std::string_view payload) {
  return Base::ToJson(std::vector<std::string>{order.Id, order.ProductId, std::string(payload)});
}

}  // namespace

std::string PurchaseTokens::Make(const Order& order, const std::string& payload) const {
  return payload + "." + Base::Sign(_key, SignedText(order, payload));
}

std::optional<std::string> PurchaseTokens::Read(const Order& order, std::string_view token) const {
  const size_t end = token.rfind('.');
  if (end == token.npos) return {};
  const std::string_view payload = token.substr(0, end);
  if (!Base::IsSigned(_key, SignedText(order, payload), token.substr(end + 1))) return {};
  return std::string(payload);
}

void DevicePurchases::Initialize(std::vector<ProductDefinition> products,
                                 IPurchasesListener& listener) {
  _listener = &listener;
  CallLater([this, products = std::move(products)] {
    if (const auto reason = std::exchange(InitializationFailure, {})) {
      return _listener->OnInitializeFailed(*reason);
    }
    _products.clear();
    std::ranges::transform(products, std::back_inserter(_products), MakeProduct);
    _listener->OnInitialized();
    DeliverPending();
  });
}

void DevicePurchases::DeliverPending() {
  PendingPurchases all;
  try {
    all = LoadPending();
  } catch (const std::filesystem::filesystem_error& error) {
    Platform::Log::Warning(std::string("The store can't read its purchases: ") + error.what());
  }
  for (const PendingPurchase& pending : all)
    Deliver(pending.ProductId, pending.TransactionId, pending.Receipt);
}

PurchaseTokens DevicePurchases::Tokens() {
  FileStorage files = Files();
  std::string key = files.FileExists(kKeyFile) ? files.LoadText(kKeyFile).value_or("") : "";
  if (key.empty()) {
    std::random_device random;
    while (key.size() < kKeyLetterCount)
      key += static_cast<char>('a' + random() % 26);
    files.SaveFile(kKeyFile, key, Safety::PowerCut);
  }
  return PurchaseTokens(std::move(key));
}

void DevicePurchases::Buy(const std::string& productId, const std::string& payload) {
  CallLater([this, order = Order{MakeProduct({productId}), payload}] {
    const auto reason = std::exchange(PurchaseFailure, {});
    if (reason || _isAsking) {
      return _listener->OnPurchaseFailed(
          order.Product, reason.value_or(PurchaseFailureReason::ExistingPurchasePending));
    }
    if (!Ask) return Pay(order);
    _isAsking = true;
    Ask(order, [this, order](bool isAgreed) {
      _isAsking = false;
      if (isAgreed) return Pay(order);
      _listener->OnPurchaseFailed(order.Product, PurchaseFailureReason::UserCancelled);
    });
  });
}

// If the purchase can't be saved, it fails and isn't paid for.
void DevicePurchases::Pay(const Order& order) {
  const std::string& productId = order.Product.Definition.Id;
  const std::string transactionId =
      Base::Format("GPA.{0}-{1}-{2}", std::random_device()(), std::random_device()(), ++_count);
  std::string receipt = "{}";
  try {
    if (!HasBrokenReceipts) receipt = MakeReceipt(productId, transactionId, order.Payload);
    PendingPurchases pending = LoadPending();
    pending.push_back({productId, transactionId, receipt});
    SavePending(pending);
  } catch (const std::filesystem::filesystem_error& error) {
    Platform::Log::Warning(std::string("The store can't save a purchase: ") + error.what());
    return _listener->OnPurchaseFailed(order.Product, PurchaseFailureReason::Unknown);
  }
  Deliver(productId, transactionId, receipt);
}

void DevicePurchases::Deliver(const std::string& productId, const std::string& transactionId,
                              const std::string& receipt) {
  _listener->OnPurchased(
      {.Product = MakeProduct({productId}), .TransactionId = transactionId, .Receipt = receipt});
}

// If the confirmation can't be saved, the next process delivers the purchase again, and it is
// confirmed again.
void DevicePurchases::Confirm(const Purchase& purchase) {
  try {
    PendingPurchases pending = LoadPending();
    std::erase_if(pending, [&](const PendingPurchase& each) {
      return each.TransactionId == purchase.TransactionId;
    });
    SavePending(pending);
  } catch (const std::filesystem::filesystem_error& error) {
    Platform::Log::Warning(std::string("The store can't save the confirmation of a purchase: ") +
                           error.what());
  }
}

}  // namespace Ostrel::Vantic::Ports
