/*
 * Counts the files of the cache and deletes them on request; Summarise fills fileList, which Clear
 * then works through.
 */
#include "ui/TempUI.h"

#include "engine/assets/files.h"
#include "ui/Screens.h"

static const Screens::Is screen("TempUI", [](int) { TempUI::Show(); });

void TempUI::Show(std::function<void()> callBack) {
  // With one open already, the new callBack is dropped.
  if (Instance) return;
  Open("tempui",
       [=](TempUI&) {
         if (callBack) callBack();
       },
       {.fill = false, .once = true});
}

void TempUI::OnStarted() {
  (*Window())["Close"]->BindClick([this] { Close(); });
  (*Window())["Clear"]->BindClick([this] { Run(Clear()); });
  Summarise();
}

void TempUI::Summarise() {
  fileList = Files::List(Files::Cache(), true);
  uint64_t bytes = 0;
  std::error_code none;
  // The error code keeps a file that can't be measured from throwing; it is counted, but adds no
  // bytes.
  for (const std::string& file : fileList)
    if (const auto size = std::filesystem::file_size(Files::Cache() + "/" + file, none); !none) bytes += size;
  (*Window())["contextText"]->SetText(
      Format("缓存文件共有： {}个       总文件大小为  ： {}KB", fileList.size(), static_cast<float>(bytes) / 1000));
}

Routine TempUI::Clear() {
  const Ref<UIWrapper> cover = (*Window())["BackImage"], text = (*Window())["clearText"];
  cover->Show();
  text->Show();
  // Lets a frame pass with the cover up before the removal, which runs in one go.
  co_await NextFrame();
  for (const std::string& file : fileList) Files::Remove(Files::Cache() + "/" + file);
  cover->Hide();
  text->Hide();
  // Lists afresh, so files that are still there show up.
  Summarise();
}
