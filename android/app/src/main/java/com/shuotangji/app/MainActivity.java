package com.shuotangji.app;

import android.os.Bundle;
import android.os.SystemClock;
import androidx.core.splashscreen.SplashScreen;
import com.getcapacitor.BridgeActivity;
import com.getcapacitor.PluginHandle;

public class MainActivity extends BridgeActivity {

    private static final long LONGEST_START = 10_000;

    /** Until the first page stands; an app that fails to start shows what it has. */
    volatile boolean isStarting = true;

    @Override
    protected void onCreate(Bundle savedInstanceState) {
        long latest = SystemClock.uptimeMillis() + LONGEST_START;
        SplashScreen.installSplashScreen(this).setKeepOnScreenCondition(() -> isStarting && SystemClock.uptimeMillis() < latest);
        registerPlugin(Phone.class);
        super.onCreate(savedInstanceState);
    }

    @Override
    public void onRequestPermissionsResult(int requestCode, String[] permissions, int[] grantResults) {
        super.onRequestPermissionsResult(requestCode, permissions, grantResults);
        PluginHandle phone = getBridge() == null ? null : getBridge().getPlugin("Phone");
        if (phone != null) ((Phone) phone.getInstance()).permissionsAnswered(permissions);
    }
}
