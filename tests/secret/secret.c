// A desktop's secret service for tests: it keeps one secret in the file that SECRET_FILE names.
#include <stdio.h>
#include <stdlib.h>
#include <string.h>

char* secret_password_lookup_sync(const void* schema, void* cancellable, void** error, ...) {
  char secret[256] = "";
  FILE* file = fopen(getenv("SECRET_FILE"), "r");
  if (!file) return NULL;
  const size_t size = fread(secret, 1, sizeof(secret) - 1, file);
  fclose(file);
  return size ? strdup(secret) : NULL;
}

int secret_password_store_sync(const void* schema, const char* collection, const char* label, const char* password,
                               void* cancellable, void** error, ...) {
  FILE* file = fopen(getenv("SECRET_FILE"), "w");
  if (!file) return 0;
  fputs(password, file);
  return fclose(file) == 0;
}

void secret_password_free(char* password) { free(password); }
void g_error_free(void* error) {}
