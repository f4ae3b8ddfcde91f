#pragma once

#include <zen/dialog.h>

#include <string>

// Asks for a file. The lists show what is in a folder: all folders, and the files whose names match a filter with the
// wildcards * and ?. They don't follow the folder: call reset() before the selector is used again, or the user looks in
// vain for files that were made since.
class ZenFileSelector : public ZenDialog {
public:
    ZenFileSelector(ZenDirector* director, const char* directory, const char* filter);

    void show() override; // as a prompt does, with only the name selected
    void apply() override;
    void cancel() override;

    void setLabel(const char* title);
    void setDirectory(const char* directory, unsigned long reset); // relative to the working folder of the process
    void setFilter(const char* filter, unsigned long reset);       // null or empty: all files
    void reset();                                                  // reads the folder again
    void setResult(const char* name);                              // a file in the folder shown
    const char* getResult() const;                                 // valid until it changes
    const char* getDirectory() const { return m_directory.c_str(); }

    // Null when it was cancelled. OK without a chosen file returns the folder.
    const char* get(unsigned long grab, unsigned long atPointer);

private:
    void selectDirectory();
    void selectFile();
    void changeDirectory();
    void enter(const std::string& directory); // unless it cannot be read
    bool readDirectory();
    void change(std::string& part, const std::string& value); // of what it asks for

    std::string m_label, m_filter, m_directory; // the last one with its last '/'
    unsigned long m_applied = 0;
    bool m_isNew = true; // the name: show() selects it
};
