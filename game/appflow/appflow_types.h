#pragma once

void RegisterAppFlowTypes();
