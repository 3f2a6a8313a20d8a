/*
 * Answers Initialize and Buy one frame later through CallLater, and keeps unconfirmed purchases as
 * a JSON list in one file. Buy adds an entry and delivers it, Confirm removes it, and Initialize
 * delivers what is still listed. Initialize must come first, because it sets the listener that the
 * later callbacks use without a check. The callbacks hold plain pointers, so the store and its
 * listener must still exist in the next frame.
 */
#include "framework/services/ports/recording_purchases.h"

#include <algorithm>
#include <random>

#include "base/format.h"
#include "base/json.h"
#include "base/number_text.h"
#include "framework/services/ports/recording_services.h"
#include "framework/services/storage/file_storage.h"
#include "platform/device/host.h"

namespace Ostrel::Vantic::Ports {
namespace {

constexpr std::string_view PendingFile = "store/pending_purchases";

// What the store keeps of a purchase that nobody has confirmed.
struct PendingPurchase {
  std::string ProductId;
  std::string TransactionId;
  std::string Receipt;
  RECORD(ProductId, TransactionId, Receipt);
};
using PendingPurchases = std::vector<PendingPurchase>;

// Creates a storage for each call, so the callers must run on the main thread, as FileStorage
// demands.
FileStorage Files() {
  return FileStorage(Platform::Host::Current().Device().PersistentDataFolder);
}

PendingPurchases LoadPending() {
  FileStorage files = Files();
  // Checked first because LoadText logs a warning for a missing file, which is normal before the
  // first purchase.
  if (!files.FileExists(PendingFile)) return {};
  return Base::FromJson<PendingPurchases>(files.LoadText(PendingFile).value_or("[]"));
}

void SavePending(const PendingPurchases& pending) {
  // Asks for more than the default Safety::EndOfProcess, because this file is the only record of a
  // paid purchase until it is confirmed.
  Files().SaveFile(PendingFile, Base::ToJson(pending), Safety::PowerCut);
}

// The last number in a product's id tells its price: 5 for 4.99.
PlatformProduct MakeProduct(const ProductDefinition& definition) {
  const std::string& id = definition.Id;
  // Without digits at the end, the number is 1 and the price 0.99. "gems_20" gives 20 and 19.99.
  // An id of digits only is parsed whole, because npos + 1 wraps to 0.
  const int number =
      Base::ParseWhole<int>(id.substr(id.find_last_not_of("0123456789") + 1)).value_or(1);
  const std::string price = Base::Format("{0}.99", number - 1);
  return {.Definition = definition,
          .LocalizedTitle = id,
          .LocalizedDescription = id,
          .LocalizedPriceText = "€" + price,
          .LocalizedPrice = Base::Decimal::Parse(price).value(),
          .IsoCurrencyCode = "EUR"};
}

// Texts inside of texts, as the platform writes it.
std::string MakeReceipt(const std::string& productId, const std::string& transactionId,
                        const std::string& payload) {
  // Serves the two outer levels, whose members are all texts. The innermost object is written by
  // hand because its purchase time is a number, in milliseconds.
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
  data.Member("purchaseToken", "token-" + transactionId + ":" + payload);
  data.Member("developerPayload", payload);
  data.EndObject();
  return object({{"Store", "GooglePlay"},
                 {"TransactionID", transactionId},
                 {"Payload", object({{"json", data.Take()}, {"signature", "recorded"}})}});
}

}  // namespace

void RecordingPurchases::Initialize(std::vector<ProductDefinition> products,
                                    IPurchasesListener& listener) {
  _listener = &listener;
  CallLater([this, products = std::move(products)] {
    // The exchange clears the reason, so one set failure fails one call and a retry succeeds.
    if (const auto reason = std::exchange(InitializationFailure, {})) {
      return _listener->OnInitializeFailed(*reason);
    }
    // Filled before OnInitialized, so that the listener can already read Products() there.
    // Clearing keeps a second Initialize from listing products twice.
    _products.clear();
    std::ranges::transform(products, std::back_inserter(_products), MakeProduct);
    _listener->OnInitialized();
    // LoadPending returns a separate list, so the listener may confirm a purchase, which rewrites
    // the file, while this loop runs.
    for (const PendingPurchase& pending : LoadPending())
      Deliver(pending.ProductId, pending.TransactionId, pending.Receipt);
  });
}

void RecordingPurchases::Buy(const std::string& productId, const std::string& payload) {
  CallLater([this, productId, payload] {
    if (const auto reason = std::exchange(PurchaseFailure, {})) {
      return _listener->OnPurchaseFailed(MakeProduct({productId}), *reason);
    }
    // `_count` starts again in each process. The random numbers keep new ids apart from those
    // still pending from an earlier one, which matters because Confirm finds purchases by this id.
    const std::string transactionId =
        Base::Format("GPA.{0}-{1}-{2}", std::random_device()(), std::random_device()(), ++_count);
    const std::string receipt =
        HasBrokenReceipts ? "{}" : MakeReceipt(productId, transactionId, payload);
    PendingPurchases pending = LoadPending();
    pending.push_back({productId, transactionId, receipt});
    // Must come before Deliver. If the listener confirms at once, Confirm has to find the entry;
    // saved afterwards, the purchase would stay pending although it was confirmed.
    SavePending(pending);
    Deliver(productId, transactionId, receipt);
  });
}

// Rebuilds the product from its id alone, as the file keeps nothing else of it. Its definition
// therefore has the default type, Consumable.
void RecordingPurchases::Deliver(const std::string& productId, const std::string& transactionId,
                                 const std::string& receipt) {
  _listener->OnPurchased(
      {.Product = MakeProduct({productId}), .TransactionId = transactionId, .Receipt = receipt});
}

// Takes effect at once, not in the next frame. An unknown or already confirmed id leaves the list
// as it was.
void RecordingPurchases::Confirm(const Purchase& purchase) {
  PendingPurchases pending = LoadPending();
  std::erase_if(pending, [&](const PendingPurchase& each) {
    return each.TransactionId == purchase.TransactionId;
  });
  SavePending(pending);
}

}  // namespace Ostrel::Vantic::Ports
