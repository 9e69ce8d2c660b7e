// Small readouts for developers, to be put on an object of a scene or a window.
#pragma once

#include <optional>

#include "dev/DebugPanel.h"
#include "engine/net/sockets.h"

// The way to one address, measured again and again.
class TestPing : public DebugPanel {
 public:
  std::string IP;
  int port = 80;
  void OnStarted() override;
  void OnFrame() override;
  FIELDS(IP, port)

 private:
  void SendPing() { ping = Ping::Start(IP, port); }
  Ref<Text> label;
  std::optional<Ping> ping;
};

// What the process's memory allocator has taken, and how much of it is in use.
class TestManagedHeap : public Component {
 public:
  Ref<Text> UsedSize, ReservedSize, HeapSize;
  void OnFrame() override;
  FIELDS(UsedSize, ReservedSize, HeapSize)
};

// Where on the paint somebody stands.
class UITestUV : public DebugPanel {
 public:
  void SetUV(Vec2 uv1, Vec2 uv2);
  void OnStarted() override;

 private:
  Ref<Text> first, second;
};

// A list of lines that grows.
class TestShowLabel : public Component {
 public:
  Ref<Rect> grid;
  Ref<Text> label;  // copied for each line
  void AddLabel(std::string_view text);
  FIELDS(grid, label)
};
