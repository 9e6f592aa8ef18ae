#pragma once

void RegisterStoreDialogTypes();
