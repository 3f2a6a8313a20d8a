/*
 * Divides a run into named sections and passes the measurements of each ended section to the file.
 * Mark and Stop both use BeginSection for this, but Mark leaves the writing to a background job
 * where it can, while Stop writes before it returns.
 */
#include "framework/services/performance/recordable_markers.h"

namespace Ostrel::Vantic::Performance {

RecordableMarkers::RecordableMarkers(
    std::shared_ptr<const MarkersSession> session, std::shared_ptr<MarkersFile> file,
    std::unique_ptr<IPerformanceMarkerGenerator> generator,
    std::shared_ptr<Core::Threading::IBackgroundWorker> backgroundWorker)
    : _session(std::move(session)),
      _file(std::move(file)),
      _generator(std::move(generator)),
      _backgroundWorker(std::move(backgroundWorker)) {
  // No section has ended yet, so this saves a header with an empty array.
  Mark("core.init");
}

void RecordableMarkers::Mark(std::string_view name) {
  BeginSection(name);
  if (!_file->NeedsSaveJob()) return;
  // The job holds the file rather than this object, so it can outlive the recorder.
  const auto job = _backgroundWorker->TryExecuteOnBackgroundThread(
      [file = _file](const auto&, const auto&) { file->Save(); }, "MemoryDataGenerator.StoreData");
  // Without a job, this save also clears the flag that NeedsSaveJob has set. Otherwise later marks
  // would wait for a job that doesn't exist.
  if (!job) _file->Save();
}

void RecordableMarkers::Stop() {
  BeginSection("core.stop");
  _file->Save();
}

void RecordableMarkers::BeginSection(std::string_view name) {
  IPerformanceMarkerGenerator::Markers markers;
  if (_currentSection) markers = _generator->Generate(*_currentSection);
  _currentSection = name;
  // The header is made after Generate, so its totals include the section that has just ended.
  _file->Add(MakeHeader(), std::move(markers));
}

int64_t RecordableMarkers::Timestamp() {
  // Asks again on each call until the server's time is known, then keeps that first value. Until
  // then the local start time is used.
  if (_serverTimestamp <= 0) _serverTimestamp = _session->GetServerTimestamp();
  return _serverTimestamp > 0 ? _serverTimestamp : _session->LocalTimestamp;
}

// Returns the file's text before the markers.
std::string RecordableMarkers::MakeHeader() {
  const DeviceInfo& device = *_session->Device;
  const std::string accountId = _session->GetAccountId();
  const auto& timer = _session->GameplayTimerData;
  Base::JsonWriter writer(IPerformanceMarkerGenerator::Format);
  writer.BeginObject();
  writer.Member("sid", _session->Id);
  writer.Member("ver", _session->GameVersion);
  writer.Member("ts", Timestamp());
  writer.Member("platform", Base::EnumName(DeviceInfo::Platform));
  writer.Member("device", device.Name());
  writer.Member("model", device.Model());
  writer.Member("memory", DeviceInfo::PhysicalMemoryMB());
  writer.Member("gpu", device.GraphicsDeviceName());
  writer.Member("account_id", accountId.empty() ? std::nullopt : std::optional(accountId));
  writer.Member("device_id", device.DeviceId());
  writer.Member("total_sec", timer ? static_cast<float>(timer->DurationWithPause) : 0.0F);
  _generator->GetAdditionalDataToSave(writer);
  // The object stays open here; MarkersFile::Save adds the array and the closing brace.
  writer.Name("data");
  return writer.Take();
}

}  // namespace Ostrel::Vantic::Performance
