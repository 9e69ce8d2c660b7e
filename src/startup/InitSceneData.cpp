/*
 * Registers two components whose methods have empty bodies.
 */
#include "startup/InitSceneData.h"

static const RegisterComponent<Main> first;
static const RegisterComponent<InitSceneData> second;

void Main::OnCreated() {}
void Main::OnStarted() {}
void InitSceneData::OnStarted() {}
void InitSceneData::OnFrame() {}
