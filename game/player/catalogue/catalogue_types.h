#pragma once

// Names the catalogue's asset classes, so that content can hold them.
void RegisterCatalogueTypes();
